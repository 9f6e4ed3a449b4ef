import { nextTick, watch } from 'vue'
import { QUOTE } from '@/app_shell/functions/functionCodes'
import { nextSecurity, PATIENCE } from '@/app_shell/jumps/choices'
import { type Answers, answerTo, digitWithAlt } from '@/app_shell/keys/commands'
import { isTextField } from '@/app_shell/keys/typing'
import { settleChoice, useCommonStore } from '@/app_shell/store/common'
import { useListener } from '@/components/common/useListener'

/** A field has no use for these. */
const unusedInFields: Answers<true> = {
  deals: true,
  distribution: true,
  quotes: true,
  nextPeriod: true,
  material: true,
  sectors: true,
  compare: true,
}

/** What a view does with these depends on the view. */
const ofViews: Answers<true> = {
  ...unusedInFields,
  chart: true,
  forwardRight: true,
  backwardRight: true,
  mainIndicators: true,
  remove: true,
  previous: true,
  next: true,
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
  let held: KeyboardEvent[] = []

  function isAhead(event: KeyboardEvent) {
    if (!nextSecurity.isMeant()) return false
    const isUsedHere =
      common.selectedTabId === QUOTE || isTextField(event.target) || isInDialog(event.target)
    const isOfCharts = digitWithAlt(event) !== undefined
    return isOfCharts || answerTo(event, isUsedHere ? unusedInFields : ofViews)
  }

  function hold(event: KeyboardEvent) {
    // Who enters another code wants nothing more of the one before.
    if (event.key === 'Enter' && isTextField(event.target)) held = []
    if (!isAhead(event)) return
    event.preventDefault()
    event.stopImmediatePropagation()
    if (!event.repeat) held.push(event)
    settleChoice()
    void deliver(hasKeyboard(event))
  }

  const hasKeyboard = ({ target }: Event) => common.selectedTabId === QUOTE && !isInDialog(target)

  /** Hands them over to what they are meant for, once that is there. */
  async function deliver(isThere: boolean) {
    // Where nothing was found, or it was taken back, they meant nothing that is here.
    if (held.length && !(await nextSecurity.arrived())) held = []
    if (!isThere) return
    const keys = held.filter(({ timeStamp }) => performance.now() - timeStamp < PATIENCE)
    held = []
    for (const key of keys) {
      // Each is for what the one before has shown.
      await nextTick()
      document.activeElement?.dispatchEvent(new KeyboardEvent(key.type, key))
    }
  }

  useListener(window, 'keydown', hold, true)
  useListener(document, 'focusin', (event) => deliver(hasKeyboard(event)))
  // A page of material has no use for them, but the window has.
  watch(
    () => common.selectedTab.deepMaterial,
    (material) => deliver(!!material),
  )
  // A view that was opened before them may be late, and changes nothing.
  watch(
    () => common.selectedTabId,
    (code) => code !== QUOTE && !nextSecurity.isMeant() && (held = []),
  )
}
