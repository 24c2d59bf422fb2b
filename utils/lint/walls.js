/** The lint rule that keeps the folders of src apart: everybody may import `share`, and `Main` the shell. */
import path from 'node:path'
import { importRule, resolveImport, SRC } from './importRule.js'

function faultOf(importer, source) {
  const file = resolveImport(importer, source)
  if (!file) return
  const [own, ownModule] = path.relative(SRC, importer).split(path.sep)
  const [folder, module, ...rest] = path.relative(SRC, file).split(path.sep)
  const isTest = importer.endsWith('.test.ts')

  if (folder === 'share') return
  if (folder === '..') return isTest ? undefined : 'The program imports nothing from outside src.'
  if (own === 'Main' && folder === 'shell')
    return module === 'index.ts' || isTest ? undefined : 'What the shell offers stands in its index.ts.'
  if (folder !== own) return `src/${own} may not import src/${folder}.`

  if (own !== 'Main' || module === ownModule || !rest.length) return
  if (module === 'testing') return isTest ? undefined : 'Only tests import "testing".'
  if (rest.join() !== 'index.ts') return 'A module takes what it needs of another from that one’s index.ts.'
}

export const walls = importRule(faultOf)
