import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { buildContext } from '../context.ts'
import { writeLicences } from './licences.ts'

test('passes on the licence texts of all packages, and refuses one that has none', async () => {
  const root = mkdtempSync(path.join(os.tmpdir(), 'licences-'))
  onTestFinished(() => rmSync(root, { recursive: true }))
  const context = buildContext('base', root)
  const place = (file: string, text = '') => {
    mkdirSync(path.dirname(path.join(root, file)), { recursive: true })
    writeFileSync(path.join(root, file), text)
    return path.join(root, file)
  }
  const carrier = path.relative(root, context.resourcesDir) + '/staticResource/javascript/pdf.sandbox.js'
  place(carrier, 'run()\n')
  for (const [folder, file, text] of [
    ['outer', 'LICENSE.md', 'of outer /* 2020 */'],
    ['outer/node_modules/@some/inner', 'COPYING', 'of inner'],
    ['@some/engine', 'license', 'of engine']
  ]) {
    place(`node_modules/${folder}/${file}`, text)
    place(`node_modules/${folder}/package.json`, '{ "version": "1.2.3" }')
  }
  place('resources/licences/@some/engine.txt', 'of what is in the engine')
  const inBook = place('node_modules/outer/index.js')
  const others = ['outer/node_modules/@some/inner/a.js', '@some/engine/b.wasm'].map((file) =>
    place(`node_modules/${file}`)
  )

  await writeLicences(context, [inBook], [...others, place('src/own.ts')])
  const texts = readFileSync(path.join(context.outDir, 'LICENSES.txt'), 'utf8')
  for (const text of ['of outer', '@some/inner 1.2.3\n', 'of inner', 'of engine', 'of what is in the engine'])
    expect(texts).toContain(text)
  const script = readFileSync(path.join(root, carrier), 'utf8')
  expect(script).toMatch(/^run\(\)\n[^]*of outer/)
  expect(script).not.toContain('of inner')
  expect(() => new Function('run', script)(() => {})).not.toThrow()

  const bare = place('node_modules/@some/bare/index.js')
  await expect(writeLicences(context, [], [bare])).rejects.toThrow('@some/bare has no licence text')
})
