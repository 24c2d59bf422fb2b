export { FsUtils } from './FsUtils'
export { startProgram, type ProgramOptions, type ProgramResult, type RunningProgram } from './startProgram'
