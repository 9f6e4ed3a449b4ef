import { rename, rm } from 'node:fs/promises'
import { join } from 'node:path'
import type { Session } from '../engine/connection'
import { freePath } from './freePath'

export interface SavingRules {
  folder: string
  maySave: (frameId: string) => boolean
  onBegin: (frameId: string) => void
  onFailure?: (name: string) => void
}

/**
 * Puts what pages save into one folder. Left to itself the engine would replace files of the same name,
 * so it writes under a name of its own, and the file gets its real one when it is complete.
 */
export function receiveDownloads(
  engine: Session,
  { folder, maySave, onBegin, onFailure }: SavingRules,
) {
  const names = new Map<string, string>()
  engine.on('Browser.downloadWillBegin', ({ guid, frameId, suggestedFilename }) => {
    if (!maySave(frameId))
      return void engine.send('Browser.cancelDownload', { guid }).catch(() => undefined)
    names.set(guid, suggestedFilename)
    onBegin(frameId)
  })
  engine.on('Browser.downloadProgress', ({ guid, state }) => {
    if (state === 'inProgress') return
    const name = names.get(guid)
    names.delete(guid)
    const file = join(folder, guid)
    // A small file is there before it can be refused.
    if (name === undefined) rm(file, { force: true }).catch(() => undefined)
    else if (state !== 'completed') onFailure?.(name)
    else
      rename(file, freePath(folder, name)).catch((error: unknown) => {
        console.error(`${name} was not saved:`, error)
        onFailure?.(name)
      })
  })
  return engine.send('Browser.setDownloadBehavior', {
    behavior: 'allowAndName',
    downloadPath: folder,
    eventsEnabled: true,
  })
}
