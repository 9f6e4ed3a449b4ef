import { resolve } from 'node:path'
import type { Window } from '../page/window'
import type { DialogRequest, FileAsker } from '../types'
import { askForPaths } from './dialogs'

const titleOf = ({ type, properties = [] }: DialogRequest) => {
  if (type === 'save') return '保存文件'
  return properties.includes('openDirectory') ? '选择文件夹' : '选择文件'
}

/** Asks the user for files. A question belongs to the window that asks, and never outlives the application. */
export function createFileQuestions(folder: string, findQuestioner: () => Window) {
  let open: AbortController | undefined
  let askInWindow: FileAsker = async () => {
    throw new Error('No file dialog is available: zenity and kdialog are missing.')
  }

  return {
    askInWindow: (asker: FileAsker) => void (askInWindow = asker),
    async ask(request: DialogRequest) {
      // The window behind a question still takes clicks. That question is in front, and is answered first.
      if (open) return []
      const { signal } = (open = new AbortController())
      const window = findQuestioner()
      const onStart = (pid: number) => void window.native?.ownThatOf(pid)
      // A bare name would stand in whatever folder the terminal was started from.
      const defaultPath = resolve(folder, request.defaultPath ?? '')
      const question = { ...request, defaultPath, title: request.title || titleOf(request) }
      try {
        return (
          (await askForPaths(question, { signal, onStart })) ??
          (await askInWindow(question, window))
        )
      } finally {
        open = undefined
      }
    },
    end: () => open?.abort(),
  }
}
