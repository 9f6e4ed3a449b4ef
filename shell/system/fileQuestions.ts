import { resolve } from 'node:path'
import type { Window } from '../page/window'
import type { DialogRequest, FileAsker } from '../types'
import { askForPaths } from './dialogs'

const titleOf = ({ type, properties = [] }: DialogRequest) => {
  if (type === 'save') return '保存文件'
  return properties.includes('openDirectory') ? '选择文件夹' : '选择文件'
}

/**
 * Asks the user for files, one question after the other. A question belongs to the window that asks, and never outlives
 * the application.
 */
export function createFileQuestions(folder: string, findQuestioner: () => Window) {
  const ending = new AbortController()
  const { signal } = ending
  const asked = new Set<string>()
  let former: Promise<unknown> = Promise.resolve()
  let askInWindow: FileAsker = async () => {
    throw new Error('No file dialog is available: zenity and kdialog are missing.')
  }

  async function put(request: DialogRequest) {
    if (signal.aborted) return []
    const window = findQuestioner()
    const onStart = (pid: number) => void window.native?.ownThatOf(pid)
    // A bare name would stand in whatever folder the terminal was started from.
    const defaultPath = resolve(folder, request.defaultPath ?? '')
    const question = { ...request, defaultPath, title: request.title || titleOf(request) }
    return (
      (await askForPaths(question, { signal, onStart })) ?? (await askInWindow(question, window))
    )
  }

  return {
    askInWindow: (asker: FileAsker) => void (askInWindow = asker),
    async ask(request: DialogRequest) {
      // The window behind a question still takes clicks, also a second one on the same button.
      const text = JSON.stringify(request)
      if (asked.has(text)) return []
      asked.add(text)
      const answer = former.then(() => put(request)).finally(() => asked.delete(text))
      former = answer.catch(() => undefined)
      return answer
    },
    end: () => ending.abort(),
  }
}
