export { addLoggerListener } from './addLoggerListener'
export { Log, logger, recreateLogger } from './logger'
