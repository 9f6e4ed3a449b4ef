import { watch } from 'vue'
import { DEEP_MATERIAL, QUOTE } from '@/app_shell/functions/functionCodes'
import { nextSecurity } from '@/app_shell/jumps/choices'
import { showF9 } from '@/app_shell/jumps/f9'
import { jumpToDeepMaterial, openView } from '@/app_shell/jumps/jumps'
import { useCommonStore } from '@/app_shell/store/common'
import { useKeyboardStore } from '@/app_shell/store/keyboard'
import { usageTracker } from '@/app_shell/tracking/usageTracker'
import type { Shortcuts } from '@/contract/services/market'
import { keyOf } from '@/dictionaries/identity/securities'
import { browseHistory, type ChosenSecurity, securityItem, shortcutItem } from './browseHistory'
import { shortcutCallbacks } from './shortcutCallbacks'

/** A security, or a hot key with its entry. */
export type Choice = ChosenSecurity | Partial<Shortcuts>

/** Products of asset managers, banks, insurers and trusts have material, but no quotes. */
const unquoted = new Set([320001, 320002, 320003, 320004, 320005])

const report = (details: object) =>
  void usageTracker.trackStockWizard({ eventName: 'stock_wizard', ...details })

/** Until its tab has the new company, the page in view is about the one before. */
async function readMaterial(security: ChosenSecurity) {
  const common = useCommonStore()
  const shown = new Promise<true>((resolve) =>
    watch(
      () => common.selectedTab.deepMaterial,
      () => resolve(true),
      { once: true },
    ),
  )
  return (await jumpToDeepMaterial(security)) && shown
}

async function openSecurity(security: ChosenSecurity) {
  // Who reads material goes on reading, unless there is none: repos, rates and currencies have only quotes.
  const isReading = useCommonStore().selectedTabId === DEEP_MATERIAL && showF9(security)
  if (isReading || unquoted.has(Number(security.secucategorytwo)))
    return nextSecurity.follow(readMaterial(security))

  const { prod_code, finance_mic, hq_type_code, prod_name } = security
  await openView(QUOTE, { security: { prod_code, finance_mic, hq_type_code, prod_name } })
  useKeyboardStore().updateFromKeyboard(true)
  void usageTracker.trackEventNameDoubleclickSwitchCode({
    switching_mode: '键盘精灵',
    stock_code: keyOf(security),
  })
}

const isSecurity = (choice: Choice): choice is ChosenSecurity =>
  typeof choice.prod_code === 'string'

/** Remembers a choice and carries it out. Answers false for a hot key that is gone. */
export function handleEnter(choice: Choice): boolean {
  if (isSecurity(choice)) {
    void browseHistory.add(securityItem(choice))
    void openSecurity(choice)
    report({ wizard_type: '代码', stock_code: keyOf(choice), stock_name: choice.prod_name })
    return true
  }

  const [hotKey, entry] = Object.entries(choice)[0] ?? []
  if (!hotKey || !entry) return false
  void browseHistory.add(shortcutItem(hotKey, entry))
  if (entry.callback) entry.callback(entry.data)
  else shortcutCallbacks[entry.callbackName](entry)
  report({ wizard_type: '功能快捷键', stock_name: entry.desc })
  return true
}
