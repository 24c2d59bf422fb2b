import path from 'node:path'

/** The short names of folders, as in tsconfig.json, for the bundlers that don't read it. */
export const aliases = (root: string) => ({
  '@share': path.join(root, 'src/share'),
  '@render': path.join(root, 'src/Render'),
  '@viewer': path.join(root, 'src/viewer')
})
