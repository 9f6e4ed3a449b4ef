import { watch } from 'vue'

/**
 * The place that an entered code is for, such as a list: its user may go on to another one while the code is still
 * being looked up.
 */
export function useEnteredAt<Place>(
  field: () => { isAwaited: boolean } | null,
  shownPlace: () => Place,
) {
  let entered: Place | undefined
  watch(
    () => !!field()?.isAwaited,
    (isAwaited) => (entered = isAwaited ? shownPlace() : undefined),
    { flush: 'sync' },
  )
  return () => entered ?? shownPlace()
}
