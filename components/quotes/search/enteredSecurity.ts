import { watch } from 'vue'

/**
 * For forms that are confirmed while the security entered in them is still being looked up: they wait for it here. Answers
 * false where nothing was found, and the form still has the one before, for which it was not confirmed.
 */
export function useEnteredSecurity(
  field: () => { isAwaited: boolean } | null,
  security: () => object | undefined,
) {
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
