import { defineStore } from 'pinia'
import { isRecord } from '@/contract/kinds'
import type { KeyboardWizardEvent } from '@/contract/topics'
import type { ShortcutEntry, Shortcuts } from '@/contract/services/market'
import { parseRecord } from '@/contract/parseRecord'
import { openUserStorage } from '../storage/userStorage'

const STORED_AS = 'keyboard.data'

/** The hot keys of earlier starts. */
export async function readStoredShortcuts() {
  const stored = parseRecord<Shortcuts>(await (await openUserStorage())?.get(STORED_AS))
  const entries = Object.entries(stored).filter(([, entry]) => isRecord(entry))
  return Object.fromEntries(entries) as Shortcuts
}

/** The keyboard wizard: its hot keys and the key that opened it. */
export const useKeyboardStore = defineStore('keyboard', {
  state: () => ({
    shortcutsData: {} as Shortcuts,
    fromKeyboard: false,
    keyBoardEvent: null as KeyboardWizardEvent | null,
    /** The wizard's text: keys that are pressed while its field lacks the focus are added here. */
    firstKey: '',
  }),

  actions: {
    /** Takes the user's saved hot keys. */
    async setData() {
      this.shortcutsData = await readStoredShortcuts()
    },
    /** The page offers what is given; the user's store keeps older keys beside it. */
    async addShortcuts(shortcuts: Shortcuts) {
      this.shortcutsData = shortcuts
      void (await openUserStorage())?.merge(STORED_AS, JSON.stringify(shortcuts))
    },
    addCustomShortcut(shortcuts: Shortcuts) {
      this.shortcutsData = { ...this.shortcutsData, ...shortcuts }
    },
    /** Gives a menu function another key. The old one goes from the user's store too, or it could win again. */
    async moveShortcut(key: string, entry: ShortcutEntry) {
      const move = (shortcuts: Shortcuts): Shortcuts => ({
        ...Object.fromEntries(
          Object.entries(shortcuts).filter(([, { menuId }]) => menuId !== entry.menuId),
        ),
        [key]: entry,
      })
      this.shortcutsData = move(this.shortcutsData)
      const stored = move(await readStoredShortcuts())
      await (await openUserStorage())?.set(STORED_AS, JSON.stringify(stored))
    },
    updateFromKeyboard(isFromKeyboard: boolean) {
      this.fromKeyboard = isFromKeyboard
    },
    addKeyBoardEvent(event: KeyboardWizardEvent | null) {
      this.keyBoardEvent = event
    },
    /** Enter has come before the wizard: the next key begins another text. */
    enterFirstKey() {
      if (this.firstKey && !this.firstKey.endsWith('\n')) this.firstKey += '\n'
    },
    /** A blank begins no text. */
    endWord() {
      if (/\S$/.test(this.firstKey)) this.firstKey += ' '
    },
    /** "Process" is what a key says while an input method composes. Some characters may have overtaken the key. */
    addFirstKey(key: string, overtaking = 0) {
      const typed = this.firstKey.endsWith('\n') ? '' : this.firstKey
      const at = Math.max(0, typed.length - overtaking)
      if (key === 'Escape') this.firstKey = ''
      else if (key !== 'Process') this.firstKey = typed.slice(0, at) + key + typed.slice(at)
    },
  },
})
