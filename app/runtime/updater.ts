/*
 * Turns down each update request with a log line and an undefined answer, so nothing is fetched or
 * installed. A check first tells its caller, through the callback, that no update is available.
 */
import type { UpdaterService } from '@/contract/services/runtime'

const REASON = 'do not support'

const refuse = async () => {
  console.log(`[updater] ${REASON}`)
  return undefined
}

export const updater: UpdaterService = {
  async check(callbacks) {
    callbacks?.onUpdateNotAvailable?.(REASON)
    await refuse()
  },
  clearCache: refuse,
  install: refuse,
  setFeed: refuse,
  setAutoDownload: refuse,
  downloadUpdate: refuse,
  getCurrentVersion: refuse,
  compareVersion: refuse,
  getDescJson: refuse,
  setProxy: refuse,
  emptyProxy: refuse,
}
