/*
 * Answers CPU and memory use from Node's own process counters; installing and uninstalling resolve
 * without doing anything.
 */
import type { SystemService } from '@/contract/services/runtime'

export const system: SystemService = {
  pluginName: 'system',
  getCpuUsage: async () => process.cpuUsage(),
  getMemoryUsage: async () => process.memoryUsage(),
  install: async () => undefined,
  uninstall: async () => undefined,
}
