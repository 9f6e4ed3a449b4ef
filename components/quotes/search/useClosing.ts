import { ref } from 'vue'
import { createChoices, PATIENCE } from '@/app_shell/jumps/choices'
import { within } from '@/app_shell/utils/timing'

/**
 * For dialogs that add each security entered. One that is closed while the last is still being looked up goes from sight at
 * once, and ends when that has been added.
 */
export function useClosing(close: () => void) {
  const isHidden = ref(false)
  const choices = createChoices()

  async function leave() {
    if (!choices.areComing()) return close()
    isHidden.value = true
    await within(PATIENCE, choices.arrived())
    close()
  }
  return { choices, isHidden, leave }
}
