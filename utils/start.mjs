/** `npm start [-- book.vdpk]`: opens the program, after installing and building what is missing. */
import path from 'node:path'
import { runProgram } from './runProgram.mjs'
import { ROOT, build, hasDisplay, setUp } from './setUp.mjs'

setUp({ virtualDisplay: !hasDisplay })
build()

// npm runs this in the project's folder, wherever the user is.
const files = process.argv.slice(2).map((file) => path.resolve(process.env.INIT_CWD ?? '', file))
process.exitCode = await runProgram(path.join(ROOT, 'dist/base'), files)
