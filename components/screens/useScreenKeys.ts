import { QUOTE } from '@/app_shell/functions/functionCodes'
import { jumpToMultipleShares, openMultipleShares, openView } from '@/app_shell/jumps/jumps'
import type { StockCodeKey } from '@/contract/security'
import { type SecurityKeys, useSecurityKeys } from '../quotes/shared/useSecurityKeys'
import type { PanelList } from './panel'

type UsualKey = 'F1' | 'F2' | 'F5' | 'F9' | 'Control+r' | 'Control+m'

export interface ScreenKeyOptions<Security> {
  /** The usual keys that do nothing here. */
  withoutKeys?: readonly UsualKey[]
  /** Securities that no key acts on, and nothing is reported of. */
  ignoresKeys?: (security: Security) => boolean
  /** Ctrl+M shows the list of the selected security, instead of the one that was last shown that way. */
  comparesOwnList?: boolean
}

interface Selection<Security> {
  security: () => Security | undefined
  list: () => PanelList | undefined
}

/** The usual keys of a security, with those that need the list in which it was selected. */
export function useScreenKeys<Security extends StockCodeKey>(
  { security, list }: Selection<Security>,
  { withoutKeys = [], ignoresKeys, comparesOwnList }: ScreenKeyOptions<Security>,
) {
  const listOf = (selected: StockCodeKey) => list() ?? { items: [selected] }

  const own: SecurityKeys = {
    F5: (selected) => openView(QUOTE, { security: selected, list: listOf(selected) }),
    'Control+m': (selected) =>
      comparesOwnList ? jumpToMultipleShares(selected, listOf(selected)) : openMultipleShares(),
    ...Object.fromEntries(withoutKeys.map((key) => [key, undefined])),
  }

  return useSecurityKeys(() => {
    const selected = security()
    return selected && ignoresKeys?.(selected) ? undefined : selected
  }, own)
}
