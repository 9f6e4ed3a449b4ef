/*
 * Asks the user for files in a window of its own and answers with the chosen paths. The question
 * reaches the page in the fragment of its address, and the choice comes back over the bus, marked
 * with the window's id. A window that closes without a choice answers with an empty list.
 */
import { existsSync } from 'node:fs'
import { homedir } from 'node:os'
import { join } from 'node:path'
import type { FileQuestion } from '@/contract/fileQuestion'
import type { WindowOptions } from '@/contract/window'
import type { FileAsker } from '@/shell/types'
import { connectWindow } from '../bridge/windows'
import { bind, unBind } from '../bus'
import { desktop } from '../desktop'
import { downloadsFolder } from '../folders'

const PAGE = 'zuf://zuf-runtime/fileQuestion'

const look: WindowOptions = {
  width: 720,
  height: 460,
  minWidth: 520,
  minHeight: 320,
  frame: false,
  maximizable: false,
  minimizable: false,
  // The page shows the window itself.
  show: false,
}

const home = homedir()
/**
 * Looked up anew for each question, so folders made or removed in the meantime are taken into
 * account.
 */
const commonFolders = () =>
  [
    { name: '主目录', path: home },
    { name: '桌面', path: join(home, 'Desktop') },
    { name: '文档', path: join(home, 'Documents') },
    { name: '下载', path: downloadsFolder },
    { name: '计算机', path: '/' },
  ].filter(({ path }) => existsSync(path))

const ask: FileAsker = async (
  { type, title = '', defaultPath = home, ...request },
  owner,
  signal,
) => {
  const window = await (await desktop()).createWindow({ ...look, title, parent: owner.id })
  await connectWindow(window)
  const question: FileQuestion = {
    type,
    title,
    defaultPath,
    ...request,
    commonFolders: commonFolders(),
  }
  // Encoding keeps a `#` or `%` in a title or path from being read as part of the address. The
  // load is not awaited, so the handlers below need not wait for the page.
  void window.load(`${PAGE}#${encodeURIComponent(JSON.stringify(question))}`)
  return new Promise((resolve) => {
    const slot = bind('files/chosen', ({ windowId, paths }) => {
      // Several questions can be open at once, all bound to the same event, so each takes only the
      // answer of its own window.
      if (windowId !== window.id) return
      // Must come before the window is destroyed: a promise settles once, so the empty list from
      // `closed` then changes nothing.
      resolve(paths)
      window.destroy()
    })
    window.on('closed', () => {
      unBind('files/chosen', slot)
      resolve([])
    })
    // A signal that has already been aborted sends no further event, so a listener alone would
    // miss it.
    if (signal.aborted) window.destroy()
    else signal.addEventListener('abort', window.destroy)
  })
}

/** Not every Linux has a program that asks for files. */
export async function offerFileQuestions() {
  ;(await desktop()).askInWindow(ask)
}
