import { WATCH_LIST } from '@/app_shell/functions/functionCodes'
import { jumpWithinMarket, jumpToQuoteFromDeepMaterial, openView } from '@/app_shell/jumps/jumps'
import { type Answers, answerTo } from '@/app_shell/keys/commands'
import { isCombination } from '@/app_shell/keys/typing'
import { useQuotesStore } from '@/app_shell/store/quotes'
import { useListener } from '@/components/common/useListener'
import type { KeyboardWizardEvent } from '@/contract/topics'

export type KeyPress = KeyboardWizardEvent['eventKeyboard']

const showIndex = (prod_code: string, finance_mic: string, prod_name: string) => () =>
  jumpWithinMarket({ prod_code, finance_mic, hq_type_code: 'MRI', prod_name })

const mainWindowHotkeys: Answers = {
  shanghai: showIndex('000001', 'XSHG', '上证指数'),
  shenzhen: showIndex('399001', 'XSHE', '深证成指'),
  quotes: jumpToQuoteFromDeepMaterial,
  watchList: () => openView(WATCH_LIST),
  manageWatchLists: () => useQuotesStore().setShowNewPlate({ newPlateShow: false }),
}

/** Answers whether the key is one of the window's own. */
export function runHotkey(press: KeyPress): boolean {
  const run = isCombination(press) ? undefined : answerTo(press, mainWindowHotkeys)
  void run?.()
  return !!run
}

function handleBubbleKeyDown(event: KeyboardEvent) {
  if (!event.defaultPrevented && runHotkey(event)) event.preventDefault()
}

/** The function keys that work on every tab, unless its view has handled them. */
export function useMainWindowHotkeys() {
  // Further out the page has kept all function keys from the engine, and they all look handled.
  useListener(document.documentElement, 'keydown', handleBubbleKeyDown)
}
