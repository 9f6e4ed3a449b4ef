import { nextTick, ref, watch } from 'vue'
import { createChoices, PATIENCE } from '@/app_shell/jumps/choices'
import { within } from '@/app_shell/utils/timing'

/**
 * For dialogs that add each security entered. One that is closed while the last is still being looked up goes from sight at
 * once, and ends when that has been added. Who asks for it again meanwhile goes on in it.
 */
export function useClosing(asked: () => unknown, close: () => void, focusSearch: () => void) {
  const isHidden = ref(false)
  const choices = createChoices()
  watch(asked, async () => {
    isHidden.value = false
    await nextTick()
    focusSearch()
  })

  async function leave() {
    if (!choices.areComing()) return close()
    isHidden.value = true
    await within(PATIENCE, choices.arrived())
    if (isHidden.value) close()
  }
  return { choices, isHidden, leave }
}
