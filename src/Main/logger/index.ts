export { addLoggerListener } from './addLoggerListener.ts'
export { Log, logger, openLogFolder, recreateLogger } from './logger.ts'
