import { watch } from 'vue'
import { DEEP_MATERIAL, QUOTE } from '@/app_shell/functions/functionCodes'
import { showF9 } from '@/app_shell/jumps/f9'
import { jumpToDeepMaterial, openView } from '@/app_shell/jumps/jumps'
import type { Jump } from '@/app_shell/jumps/order'
import { useCommonStore } from '@/app_shell/store/common'
import { useKeyboardStore } from '@/app_shell/store/keyboard'
import { usageTracker } from '@/app_shell/tracking/usageTracker'
import { openingMaterial } from '@/components/quotes/shared/openingMaterial'
import type { Shortcuts } from '@/contract/services/market'
import { keyOf } from '@/dictionaries/identity/securities'
import { browseHistory, type ChosenSecurity, securityItem, shortcutItem } from './browseHistory'
import { shortcutCallbacks } from './shortcutCallbacks'

/** A security, or a hot key with its entry. */
export type Choice = ChosenSecurity | Partial<Shortcuts>

/** When a choice was entered, which may be found later, and in which view. */
export interface Entry {
  jump: Jump
  from?: string
}

/** Products of asset managers, banks, insurers and trusts have material, but no quotes. */
const unquoted = new Set([320001, 320002, 320003, 320004, 320005])

const report = (details: object) =>
  void usageTracker.trackStockWizard({ eventName: 'stock_wizard', ...details })

/** Until its tab has the new company, the page in view is about the one before. */
async function readMaterial(security: ChosenSecurity, jump: Jump) {
  const common = useCommonStore()
  const shown = new Promise<unknown>((resolve) =>
    watch(() => common.selectedTab.deepMaterial, resolve, { once: true }),
  )
  if (await openingMaterial(jumpToDeepMaterial(security, jump))) await shown
}

async function openSecurity(security: ChosenSecurity, { jump, from }: Entry) {
  // Who reads material goes on reading, unless there is none: repos, rates and currencies have only quotes.
  const goesOnReading = from === DEEP_MATERIAL && showF9(security)
  if (goesOnReading || unquoted.has(Number(security.secucategorytwo)))
    return readMaterial(security, jump)

  const { prod_code, finance_mic, hq_type_code, prod_name } = security
  await openView(QUOTE, { security: { prod_code, finance_mic, hq_type_code, prod_name } }, jump)
  useKeyboardStore().updateFromKeyboard(true)
  void usageTracker.trackEventNameDoubleclickSwitchCode({
    switching_mode: '键盘精灵',
    stock_code: keyOf(security),
  })
}

const isSecurity = (choice: Choice): choice is ChosenSecurity =>
  typeof choice.prod_code === 'string'

/** Remembers a choice and carries it out. Answers when that is done, or with nothing for a hot key that is gone. */
export function handleEnter(choice: Choice, entered: Entry): Promise<unknown> | undefined {
  if (isSecurity(choice)) {
    void browseHistory.add(securityItem(choice))
    const opened = openSecurity(choice, entered)
    report({ wizard_type: '代码', stock_code: keyOf(choice), stock_name: choice.prod_name })
    return opened
  }

  const [hotKey, entry] = Object.entries(choice)[0] ?? []
  if (!hotKey || !entry) return undefined
  void browseHistory.add(shortcutItem(hotKey, entry))
  const { callback, callbackName, data } = entry
  const opened = callback ? callback(data) : shortcutCallbacks[callbackName](entry, entered.jump)
  report({ wizard_type: '功能快捷键', stock_name: entry.desc })
  return Promise.resolve(opened)
}
