import { watch } from 'vue'
import { useKeyboardStore } from '@/app_shell/store/keyboard'
import { useRootStore } from '@/app_shell/store/root'
import { zuf } from '@/app_shell/zuf'
import { useTopics } from '../main/topics/useTopics'

// The settings' own window has stores of its own. It saves what the user chooses; the main window only has to hear.

/** For the settings' window. */
export function shareSettings() {
  const root = useRootStore()
  const keyboard = useKeyboardStore()
  watch(
    () => ({ appearance: root.appearance, basic: root.basic, business: root.business }),
    (records) => void zuf.api.platform.publish('setting/changed', { records }),
  )
  watch(
    () => keyboard.shortcutsData,
    (shortcuts) => void zuf.api.platform.publish('setting/changed', { shortcuts }),
  )
}

/** For the main window. */
export function useSharedSettings() {
  useTopics({
    'setting/changed'({ records, shortcuts }) {
      Object.assign(useRootStore(), records)
      if (shortcuts) useKeyboardStore().shortcutsData = shortcuts
    },
  })
}
