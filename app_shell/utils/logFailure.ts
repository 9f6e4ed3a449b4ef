import type { LogLevel } from '@/contract/services/runtime'
import { failureText } from './failureText'
import { log } from './log'

/** Writes to the application's log what has failed, and why. */
export const logFailure = (what: string, reason: unknown, level: LogLevel = 'error') =>
  log(`${what}: ${failureText(reason)}`, level)
