import { QUOTE } from '@/app_shell/functions/functionCodes'
import { jumpToMultipleShares, openMultipleShares, openView } from '@/app_shell/jumps/jumps'
import type { Command } from '@/app_shell/keys/commands'
import type { StockCodeKey } from '@/contract/security'
import { type ScreenCommands, useSecurityKeys } from '../quotes/shared/useSecurityKeys'
import type { PanelList } from './panel'

export interface ScreenKeyOptions<Security> {
  /** The usual commands that do nothing here. */
  without?: readonly Command[]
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
  { without = [], ignoresKeys, comparesOwnList }: ScreenKeyOptions<Security>,
) {
  const listOf = (selected: StockCodeKey) => list() ?? { items: [selected] }

  const own: ScreenCommands = {
    quotes: (selected) => openView(QUOTE, { security: selected, list: listOf(selected) }),
    compare: (selected) =>
      comparesOwnList ? jumpToMultipleShares(selected, listOf(selected)) : openMultipleShares(),
    ...Object.fromEntries(without.map((command) => [command, undefined])),
  }

  return useSecurityKeys(() => {
    const selected = security()
    return selected && ignoresKeys?.(selected) ? undefined : selected
  }, own)
}
