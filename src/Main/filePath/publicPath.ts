import path from 'node:path'

/** Everything shipped besides the program's own code lies beside its executable. */
export const PUBLIC_PATH = path.join(path.dirname(process.execPath), 'resources', 'resources')
