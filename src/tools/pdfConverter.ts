/** The converter of the New Engine: one run makes images, reads texts, links or the outline, splits, zips or joins. */
import { readOptions } from './pdf/commandLine.ts'
import { startProgram } from './pdf/startProgram.ts'

// Libraries load only for the runs that need them: a book of zipped pages starts this program once a page.
startProgram(async (args) => {
  const options = readOptions(args, ['-zip_pdf'])
  if (options.has('-zip_pdf')) return (await import('./pdf/runs/zipPage.ts')).zipPage(options)
  if (options.has('-merge_pdf')) return (await import('./pdf/runs/join.ts')).join(options)
  if (options.has('-div_pdf')) return (await import('./pdf/runs/split.ts')).split(options)
  if (options.get('-TO') === '0') return (await import('./pdf/runs/makeImages.ts')).makeImages(options)
  return (await import('./pdf/runs/extract.ts')).extract(options)
})
