import path from 'node:path'

export const SRC = path.resolve(import.meta.dirname, '../../src')
const ALIASES = { '@share': 'share', '@render': 'Render', '@viewer': 'viewer' }

/** The file that an import names; nothing for a package. */
export function resolveImport(importer, source) {
  const [first, ...rest] = source.replace(/\?.*/, '').split('/')
  if (first in ALIASES) return path.join(SRC, ALIASES[first], ...rest)
  return first.startsWith('.') ? path.resolve(importer, '..', first, ...rest) : undefined
}

/** Makes a lint rule of `faultOf(importer, source)`, which says what is wrong with an import, of whatever form. */
export const importRule = (faultOf) => ({
  meta: { type: 'problem', schema: [] },
  create(context) {
    const check = ({ source }) => {
      const message = typeof source?.value === 'string' && faultOf(context.filename, source.value)
      if (message) context.report({ node: source, message })
    }
    return {
      ImportDeclaration: check,
      ImportExpression: check,
      TSImportType: check,
      ExportAllDeclaration: check,
      ExportNamedDeclaration: check
    }
  }
})
