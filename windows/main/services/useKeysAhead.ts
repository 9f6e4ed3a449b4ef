import { nextTick, watch } from 'vue'
import { QUOTE } from '@/app_shell/functions/functionCodes'
import { PATIENCE } from '@/app_shell/jumps/choices'
import { nextSecurity } from '@/app_shell/jumps/nextSecurity'
import { type Jump, newestJump } from '@/app_shell/jumps/order'
import { type Answers, answerTo, digitWithAlt } from '@/app_shell/keys/commands'
import { isTextField, pressedAgain } from '@/app_shell/keys/typing'
import { useCommonStore } from '@/app_shell/store/common'
import { useListener } from '@/components/common/useListener'

/** These are about the security, wherever they are pressed. */
const ofSecurity: Answers<true> = {
  deals: true,
  distribution: true,
  quotes: true,
  nextPeriod: true,
  material: true,
  sectors: true,
  compare: true,
}

/** A field has no use for these. */
const unusedInFields: Answers<true> = { ...ofSecurity, previous: true, next: true }

/** What a view does with these depends on the view. */
const ofViews: Answers<true> = {
  ...unusedInFields,
  chart: true,
  forwardRight: true,
  backwardRight: true,
  mainIndicators: true,
  remove: true,
  zoomIn: true,
  zoomOut: true,
  cursorLeft: true,
  cursorRight: true,
}

const isInDialog = (target: EventTarget | null) =>
  target instanceof Element && !!target.closest('[role="dialog"]')

/** What is pressed while a security is on its way is meant for that one, not for what is still shown. */
export function useKeysAhead() {
  const common = useCommonStore()
  let held: { key: KeyboardEvent; jump: Jump }[] = []

  const hasKeyboard = ({ target }: Event) => common.selectedTabId === QUOTE && !isInDialog(target)

  function keysAhead(event: KeyboardEvent) {
    if (isTextField(event.target)) return unusedInFields
    // The quote page itself leads on from a choice that is known.
    const isLedOn = common.selectedTabId === QUOTE && !nextSecurity.isUnknown()
    return isLedOn || isInDialog(event.target) ? ofSecurity : ofViews
  }

  function hold(key: KeyboardEvent) {
    if (!nextSecurity.isMeant()) return
    if (digitWithAlt(key) === undefined && !answerTo(key, keysAhead(key))) return
    key.preventDefault()
    key.stopImmediatePropagation()
    if (!key.repeat) held.push({ key, jump: newestJump() })
    void deliver(hasKeyboard(key))
  }

  /** Hands them over to what they are meant for, once that is there. */
  async function deliver(isThere: boolean) {
    const latest = newestJump()
    // Where nothing was found, or something newer is wanted, they meant nothing that is here.
    if (held.length && !(await nextSecurity.arrived()))
      held = held.filter(({ jump }) => jump > latest)
    if (!isThere) return
    const keys = held.filter(
      ({ key, jump }) => jump === newestJump() && performance.now() - key.timeStamp < PATIENCE,
    )
    held = []
    for (const { key } of keys) {
      // Each is for what the one before has shown.
      await nextTick()
      document.activeElement?.dispatchEvent(pressedAgain(key))
    }
  }

  useListener(window, 'keydown', hold, true)
  useListener(document, 'focusin', (event) => deliver(hasKeyboard(event)))
  // A page of material has no use for them, but the window has.
  watch(
    () => common.selectedTab.deepMaterial,
    (material) => deliver(!!material),
  )
}
