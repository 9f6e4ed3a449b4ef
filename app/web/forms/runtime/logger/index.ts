/*
 * Writes log messages to the browser's console through one function behind all four levels; calls
 * to configure or upload a log reject.
 */
import type { LogLevel } from '@/contract/services/runtime'
import type * as desktop from '../../../../runtime/logger'
import { unavailable } from '../../../unavailable'

/**
 * The level is also the name of the console method, so a new level needs a method of that name.
 */
const log = async (message: unknown, level: LogLevel = 'info') => console[level](message)

/** The browser's console is the log. */
export const logger: typeof desktop.logger = {
  loggerPath: '',
  log,
  info: (message) => log(message, 'info'),
  debug: (message) => log(message, 'debug'),
  warn: (message) => log(message, 'warn'),
  error: (message) => log(message, 'error'),
  ...unavailable('logger', 'config', 'submitTo', 'forceUpload'),
}
