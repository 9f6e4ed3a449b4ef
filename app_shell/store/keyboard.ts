import { defineStore } from 'pinia'
import type { KeyboardWizardEvent } from '@/contract/topics'
import type { Shortcuts } from '@/contract/services/market'
import { openUserStorage } from '../storage/userStorage'

const STORED_AS = 'keyboard.data'

async function readStored(): Promise<Shortcuts | undefined> {
  const store = await openUserStorage()
  return store ? (JSON.parse((await store.get(STORED_AS)) || '{}') as Shortcuts) : undefined
}

/** The keyboard wizard: its hot keys and the key that opened it. */
export const useKeyboardStore = defineStore('keyboard', {
  state: () => ({
    shortcutsData: {} as Shortcuts,
    fromKeyboard: false,
    keyBoardEvent: null as KeyboardWizardEvent | null,
    /** The first key typed into the wizard. */
    firstKey: '',
  }),

  actions: {
    /** Takes the user's saved hot keys. */
    async setData() {
      const stored = await readStored()
      if (stored) this.shortcutsData = stored
    },
    /** The page offers what is given; the user's store keeps older keys beside it. */
    async addShortcuts(shortcuts: Shortcuts) {
      const stored = await readStored()
      this.shortcutsData = shortcuts
      if (!stored) return
      const store = await openUserStorage()
      void store?.set(STORED_AS, JSON.stringify({ ...stored, ...shortcuts }))
    },
    addCustomShortcut(shortcuts: Shortcuts) {
      this.shortcutsData = { ...this.shortcutsData, ...shortcuts }
    },
    updateFromKeyboard(isFromKeyboard: boolean) {
      this.fromKeyboard = isFromKeyboard
    },
    addKeyBoardEvent(event: KeyboardWizardEvent | null) {
      this.keyBoardEvent = event
    },
    /** "Process" is what a key says while an input method composes. */
    addFirstKey(key: string) {
      if (!this.firstKey && key !== 'Process') this.firstKey = key
      if (key === 'Escape') this.firstKey = ''
    },
  },
})
