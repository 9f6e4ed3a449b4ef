import { existsSync } from 'node:fs'
import { rename } from 'node:fs/promises'
import { basename, join, parse } from 'node:path'
import type { Session } from '../engine/connection'

/** "report (1).xlsx" when there is a "report.xlsx" already. */
function freePath(folder: string, fileName: string) {
  const { name, ext } = parse(basename(fileName))
  let path = join(folder, name + ext)
  for (let count = 1; existsSync(path); count++) path = join(folder, `${name} (${count})${ext}`)
  return path
}

/**
 * Puts what pages save into one folder. Left to itself the engine would replace files of the same name,
 * so it writes under a name of its own, and the file gets its real one when it is complete.
 */
export function receiveDownloads(engine: Session, folder: string) {
  const names = new Map<string, string>()
  engine.on('Browser.downloadWillBegin', ({ guid, suggestedFilename }) =>
    names.set(guid, suggestedFilename),
  )
  engine.on('Browser.downloadProgress', ({ guid, state }) => {
    const name = names.get(guid)
    if (state === 'inProgress' || name === undefined) return
    names.delete(guid)
    if (state === 'completed')
      rename(join(folder, guid), freePath(folder, name)).catch((error: unknown) =>
        console.error(`${name} was not saved:`, error),
      )
  })
  return engine.send('Browser.setDownloadBehavior', {
    behavior: 'allowAndName',
    downloadPath: folder,
    eventsEnabled: true,
  })
}
