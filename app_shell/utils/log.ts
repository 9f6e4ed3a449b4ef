import type { LogLevel } from '@/contract/services/runtime'
import { zuf } from '../zuf'

/** Writes a line to the application's log. */
export const log = (message: unknown, level: LogLevel = 'info') => {
  void zuf.api.logger.log(message, level)
}
