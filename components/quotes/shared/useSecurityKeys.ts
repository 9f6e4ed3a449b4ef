import {
  jumpToDeepMaterial,
  jumpToPriceDistribution,
  jumpToQuote,
  jumpToTickDetial,
} from '@/app_shell/jumps/jumps'
import { useCommonStore } from '@/app_shell/store/common'
import { usageTracker } from '@/app_shell/tracking/usageTracker'
import { zuf } from '@/app_shell/zuf'
import type { StockCodeKey } from '@/contract/security'
import { keyOf } from '@/dictionaries/identity/securities'

/** By the name of a key, with "Control+" in front for Ctrl and Command. One that answers false did nothing. */
export type SecurityKeys = Readonly<Partial<Record<string, (security: StockCodeKey) => unknown>>>

const usual: SecurityKeys = {
  F1: jumpToTickDetial,
  F2: jumpToPriceDistribution,
  F5: (security) => jumpToQuote(security, useCommonStore().selectedTabId),
  F9: jumpToDeepMaterial,
  'Control+r': (code) => zuf.channel.publish('quote/relatedPlate', { code, eventName: 'open' }),
}

function nameOf({ key, ctrlKey, metaKey, shiftKey }: KeyboardEvent) {
  const isCommand = (ctrlKey || metaKey) && !shiftKey
  return isCommand ? `Control+${key.toLowerCase()}` : key
}

/**
 * The keys that lead from a screen's selected security to everything else that there is about it: for the `keydown` of
 * the screen's root. A screen may add keys, or do something else with the usual ones.
 */
export function useSecurityKeys(security: () => StockCodeKey | undefined, own: SecurityKeys = {}) {
  const keys = { ...usual, ...own }

  return (event: KeyboardEvent) => {
    if ((event.target as Element).closest('input, textarea, [contenteditable]')) return
    const hotkey_type = nameOf(event)
    const act = keys[hotkey_type]
    // Without a security, too: the engine would load the page anew.
    if (act) event.preventDefault()
    // A key that is still held has done its work: Enter would go on to change the chart that it has opened.
    const selected = event.repeat ? undefined : security()
    if (!selected || act?.(selected) === false) return
    void usageTracker.trackHotkey({ hotkey_type, stock_code: keyOf(selected) })
  }
}
