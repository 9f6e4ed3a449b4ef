import { ref, watch } from 'vue'
import { within } from '@/app_shell/utils/timing'

/** In ms. What is found later comes to a user who has given it up. */
export const PATIENCE = 3_000

type Field = () => { isAwaited: boolean } | null

/**
 * For forms that are confirmed while the security entered in them is still being looked up: they wait for it here. Answers
 * false where nothing was found, and the form still has the one before, for which it was not confirmed.
 */
export function useEnteredSecurity(field: Field, security: () => object | undefined) {
  let goOn: (() => void) | undefined
  watch(
    () => !!field()?.isAwaited,
    (isAwaited) => isAwaited || goOn?.(),
  )
  return async () => {
    if (!field()?.isAwaited) return true
    const before = security()
    await new Promise<void>((resolve) => (goOn = resolve))
    return !before || security() !== before
  }
}

/**
 * For dialogs that add each security entered. One that is closed while the last is still being looked up goes from sight at
 * once, and ends when that has been added.
 */
export function useClosing(field: Field, close: () => void) {
  const isHidden = ref(false)
  const entered = useEnteredSecurity(field, () => undefined)

  async function leave() {
    if (!field()?.isAwaited) return close()
    isHidden.value = true
    await within(PATIENCE, entered())
    close()
  }
  return { isHidden, leave }
}
