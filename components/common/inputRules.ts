import { leaveComposedKeys } from './composedKeys'
import { keepDoubleClicksWhole } from './doubleClicks'
import { keepHeldEnterInPlace } from './heldEnter'
import { aimMenuKey } from './menuKey'

/** What holds for keys and presses in every window. */
export function installInputRules() {
  keepDoubleClicksWhole()
  leaveComposedKeys()
  keepHeldEnterInPlace()
  aimMenuKey()
}
