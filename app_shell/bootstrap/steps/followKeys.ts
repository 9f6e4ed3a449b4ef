import { isTextField } from '../../keys/typing'
import { useCommonStore } from '../../store/common'
import { zuf } from '../../zuf'

/** The key that adds to a selection, where the system has one. */
function selectionKey() {
  const { platform } = zuf.api.os.getSystemInfo()
  if (platform === 'darwin') return 'Meta'
  return platform.startsWith('win') ? 'Control' : undefined
}

export function followSelectionKey() {
  const key = selectionKey()
  for (const type of ['keydown', 'keyup'] as const) {
    document.addEventListener(type, (event) => {
      if (event.key === key) useCommonStore().setIsKeydownCmdOrCtrl(type === 'keydown')
    })
  }
}

/** F1 to F12 belong to the terminal; only F11 and Shift+F10, which asks for a menu, keep their meaning in the browser. */
export function keepFunctionKeys() {
  document.addEventListener('keydown', (event) => {
    const { code, shiftKey } = event
    const isBrowsers = code === 'F11' || (code === 'F10' && shiftKey)
    if (/^F\d+$/.test(code) && !isBrowsers) event.preventDefault()
  })
}

/** Ctrl+A marks the text of the field that has the keyboard. From elsewhere it would mark that of all fields at once. */
export function keepFieldsUnmarked() {
  const keep = (event: KeyboardEvent) => {
    const marksAll = (event.ctrlKey || event.metaKey) && /^a$/i.test(event.key)
    if (marksAll && !isTextField(event.target)) event.preventDefault()
  }
  // Dialogs keep their keys to themselves.
  document.addEventListener('keydown', keep, true)
}
