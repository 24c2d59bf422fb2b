export { addLoggerListener } from './addLoggerListener.ts'
export { Log, logger, recreateLogger } from './logger.ts'
