import { nextTick, watch } from 'vue'
import { QUOTE } from '@/app_shell/functions/functionCodes'
import { type Answers, answerTo } from '@/app_shell/keys/commands'
import { isTextField } from '@/app_shell/keys/typing'
import {
  isQuoteViewComing,
  settleChoice,
  settlingChoice,
  useCommonStore,
} from '@/app_shell/store/common'
import { useKeyboardStore } from '@/app_shell/store/keyboard'
import { useListener } from '@/components/common/useListener'
import { PATIENCE } from '@/components/quotes/search/enteredSecurity'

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

/**
 * The quote view takes a moment to come, and so does the search for what was entered. Keys pressed meanwhile are meant
 * for that view, not for the one still shown.
 */
export function useKeysAhead() {
  const common = useCommonStore()
  const keyboard = useKeyboardStore()
  let held: KeyboardEvent[] = []

  function isMeantForQuotes(event: KeyboardEvent) {
    if (keyboard.isSearching) return answerTo(event, unusedInFields)
    const isComing = common.selectedTabId !== QUOTE && isQuoteViewComing()
    if (!isComing || isTextField(event.target) || isInDialog(event.target)) return false
    return answerTo(event, ofViews)
  }

  function hold(event: KeyboardEvent) {
    if (!isMeantForQuotes(event)) return
    event.preventDefault()
    event.stopImmediatePropagation()
    if (!event.repeat) held.push(event)
    settleChoice()
  }

  async function deliver({ target }: FocusEvent) {
    if (!held.length || common.selectedTabId !== QUOTE || isInDialog(target)) return
    const keys = held.filter(({ timeStamp }) => performance.now() - timeStamp < PATIENCE)
    held = []
    for (const key of keys) {
      // Each is for what the one before has shown.
      await nextTick()
      document.activeElement?.dispatchEvent(new KeyboardEvent(key.type, key))
    }
  }

  useListener(window, 'keydown', hold, true)
  useListener(document, 'focusin', deliver)
  // A view that was opened before them may be late, and changes nothing.
  const isAwaited = () => keyboard.isSearching || isQuoteViewComing()
  watch(
    () => common.selectedTabId,
    (code) => code !== QUOTE && !isAwaited() && (held = []),
  )
  // Where nothing was found, or it was taken back, they meant nothing that is here. At once: the page gets the focus next.
  watch(
    () => keyboard.isSearching,
    (isSearching) => !isSearching && !settlingChoice() && (held = []),
    { flush: 'sync' },
  )
}
