import { Router } from 'express'
import { VISIT_SCRIPT } from '@share/online/endpoints.ts'
import { START_PAGE } from '../data/StoredFiles.ts'
import type { Service } from '../Service.ts'

export const bookAddress = ({ addresses }: Service, id: number) => `${addresses.books}b/${id}/`

/**
 * A replaced book has new files under the old names. Its page asks for them by the mark of its publication, so those may
 * be kept. The page itself, and all files of a book from an older program, are asked for at every visit.
 */
const isMarked = (url: string) => /^[^?]+\?\w+$/.test(url) && /\/(?:files|javascript|style)\//.test(url)

/** Serves the finished books to their readers. */
export function bookFiles({ books, files }: Service) {
  return Router({ strict: true })
    .get(VISIT_SCRIPT, (_request, response) => void response.type('js').send(''))
    .get('/b/:id', (request, response) => response.redirect(`${Number(request.params.id)}/`))
    .get('/b/:id/{*name}', (request, response, next) => {
      const { id, name: steps = [START_PAGE] } = request.params as { id: string; name?: string[] }
      const prefix = books.find(Number(id) || 0)?.prefix
      const stored = prefix && files.find(prefix, steps.join('/'))
      if (!stored) return next()

      response.setHeader('Content-Type', stored.type || 'application/octet-stream')
      response.setHeader('Cache-Control', isMarked(request.url) ? 'max-age=31536000, immutable' : 'no-cache')
      response.setHeader('ETag', `"${stored.file}"`)
      response.sendFile(stored.file, { root: stored.folder, lastModified: false })
    })
}
