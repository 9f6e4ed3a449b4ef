import {
  jumpToDeepMaterial,
  jumpToPriceDistribution,
  jumpToTickDetial,
} from '@/app_shell/jumps/jumps'
import { type Answers, answerTo, nameOfKey } from '@/app_shell/keys/commands'
import { isForButton, isTextField } from '@/app_shell/keys/typing'
import { usageTracker } from '@/app_shell/tracking/usageTracker'
import { zuf } from '@/app_shell/zuf'
import type { StockCodeKey } from '@/contract/security'
import { keyOf } from '@/dictionaries/identity/securities'
import { openingMaterial } from './openingMaterial'

/** What commands do with the selected security. One that answers false did nothing. */
type SecurityCommands = Answers<(security: StockCodeKey) => unknown>

/** Each screen knows with which list it opens the quotes. Without an answer to F5, the engine would load the page anew. */
export type ScreenCommands = SecurityCommands & Required<Pick<SecurityCommands, 'quotes'>>

const usual: SecurityCommands = {
  deals: jumpToTickDetial,
  distribution: jumpToPriceDistribution,
  material: (security) => openingMaterial(jumpToDeepMaterial(security)),
  sectors: (code) => zuf.channel.publish('quote/relatedPlate', { code, eventName: 'open' }),
}

/**
 * The keys that lead from a screen's selected security to everything else that there is about it: for the `keydown` of
 * the screen's root. A screen may add commands, or do something else for the usual ones.
 */
export function useSecurityKeys(security: () => StockCodeKey | undefined, own: ScreenCommands) {
  const answers: SecurityCommands = { ...usual, ...own }

  return (event: KeyboardEvent) => {
    if (isTextField(event.target) || isForButton(event)) return
    const act = answerTo(event, answers)
    // Without a security, too: the engine would load the page anew.
    if (act) event.preventDefault()
    // A key that is still held has done its work: Enter would go on to change the chart that it has opened.
    const selected = event.repeat ? undefined : security()
    if (!selected || act?.(selected) === false) return
    void usageTracker.trackHotkey({ hotkey_type: nameOfKey(event), stock_code: keyOf(selected) })
  }
}
