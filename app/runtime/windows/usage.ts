import { zuf } from '../core'

/** A line about the life of the process, with what it has used so far. */
export function logWithUsage(text: string) {
  const usage = { cpu: process.cpuUsage(), memory: process.memoryUsage() }
  void zuf.logger.log(text + JSON.stringify(usage), 'info')
}
