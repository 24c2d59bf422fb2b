export { addLoggerListener } from './addLoggerListener'
export { Log, logger, recreateLogger, type Logger, type LogLevel } from './logger'
