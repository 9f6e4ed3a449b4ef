import { existsSync } from 'node:fs'
import { homedir } from 'node:os'
import { dirname, resolve } from 'node:path'
import type { Window } from '../page/window'
import type { DialogRequest, FileAsker } from '../types'
import { askForPaths } from './dialogs'

const titleOf = ({ type, properties = [] }: DialogRequest) => {
  if (type === 'save') return '保存文件'
  return properties.includes('openDirectory') ? '选择文件夹' : '选择文件'
}

/** What the two clicks of a double-click ask for comes within so many ms, also on a busy machine. */
const DOUBLE_CLICK = 1_000

/**
 * Asks the user for files, one question after the other. A question belongs to the window that asks, and never outlives
 * the application.
 */
export function createFileQuestions(folder: string, findQuestioner: () => Window) {
  let open = new AbortController()
  /** Cancels what has been asked so far; answers whether there was anything. */
  function cancel() {
    open.abort()
    open = new AbortController()
    return asked.size > 0
  }
  // After a forced sign-out, for one, the process ends without the engine's being ended first.
  process.once('exit', cancel)
  /** When each question that is still open was asked last. */
  const asked = new Map<string, number>()
  let former: Promise<unknown> = Promise.resolve()
  let askInWindow: FileAsker = async () => {
    throw new Error('No file dialog is available: zenity and kdialog are missing.')
  }

  /** Whoever saves several tables wants them beside each other. */
  let latest = folder
  const remember = ({ properties }: DialogRequest, [path]: string[]) => {
    if (path) latest = properties?.includes('openDirectory') ? path : dirname(path)
  }

  async function put(request: DialogRequest, signal: AbortSignal) {
    if (signal.aborted) return []
    const window = findQuestioner()
    const onStart = (pid: number) => void window.native?.ownThatOf(pid)
    // A bare name, or one in a folder that is missing, would stand in whatever folder the terminal was started from.
    const start = [latest, folder].find((path) => existsSync(path)) ?? homedir()
    const defaultPath = resolve(start, request.defaultPath ?? '')
    const question = { ...request, defaultPath, title: request.title || titleOf(request) }
    const paths =
      (await askForPaths(question, { signal, onStart })) ??
      (await askInWindow(question, window, signal))
    remember(request, paths)
    return paths
  }

  return {
    askInWindow: (asker: FileAsker) => void (askInWindow = asker),
    async ask(request: DialogRequest) {
      // The window behind a question still takes clicks: two tables of one name are two files, a double-click is one.
      const text = JSON.stringify(request)
      const now = performance.now()
      if (now - (asked.get(text) ?? -Infinity) < DOUBLE_CLICK) return []
      asked.set(text, now)
      const { signal } = open
      const answer = former.then(() => put(request, signal)).finally(() => asked.delete(text))
      former = answer.catch(() => undefined)
      return answer
    },
    cancel,
  }
}
