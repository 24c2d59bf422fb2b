/** The join tool of the two older engines: the file to write, then the files to join. */
import { endWithResult } from './pdf/convertError.ts'
import { joinFiles } from './pdf/joining/joinFiles.ts'

const success = 0
const [target, ...sources] = process.argv.slice(2)
endWithResult(() => joinFiles(sources, target), success)
