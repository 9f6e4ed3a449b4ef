import { pause } from '@/app_shell/utils/timing'
import { useLoad } from '@/components/common/load/useLoad'
import type { ForwardParts } from '@/components/quotes/detail/fx/bestPrices'
import { companionKey } from '@/components/quotes/detail/security'
import type { TableOrder } from '@/components/quotes/live_table/useServerSort'
import { toListedSecurity } from '@/components/quotes/shared/listedSecurity'
import { useNewMarketDay } from '@/components/quotes/shared/useNewMarketDay'
import type { SnapshotRecord, StockCodeKey } from '@/contract/security'
import { forwardTenor } from '@/dictionaries/format/tenors'
import { splitKey } from '@/dictionaries/identity/securities'
import { swapsBehind } from '@/dictionaries/market/forwards'
import type { Pair } from '../spot/pairs'
import { tenorsOfBlock } from '../tenorLists'

/** The swaps of a pair in one way of trading. */
export interface SwapBlock {
  /** "USDCNY" */
  pair: string
  code: string
  /** The key of the spot's best quotes. */
  spot: string
}

export function swapBlockOf(pair: Pair): SwapBlock {
  const isGold = pair.finance_mic === 'AUCFES'
  const kind = pair.dealType === 'match' ? 'CSWAP' : 'SWAP'
  return {
    pair: pair.money_type,
    code: `${pair.money_type}.${kind}.T.NT.${isGold ? 'XBAU' : 'XBFX'}`,
    spot: companionKey(pair, '.Q'),
  }
}

/** A swap, with the keys of all that its row is made of. */
export interface SwapRow extends StockCodeKey {
  term: string
  bestKey: string
  /** The deals in the forward of the same term. */
  forwardKey: string
  parts: ForwardParts
}

export function swapRowsOf({ pair, spot }: SwapBlock, members: readonly SnapshotRecord[]) {
  const swaps = members.map((member) => {
    const swap = toListedSecurity(member)
    return { ...swap, term: String(member.business_term), bestKey: companionKey(swap, '.Q') }
  })
  return swaps.map((swap): SwapRow => {
    const { term, finance_mic } = swap
    const { terms } = swapsBehind(term)
    const behind = swaps.filter((one) => terms.includes(one.term))
    return {
      ...swap,
      forwardKey: `${pair}FWD${forwardTenor(term)}.T.${finance_mic}`,
      parts: { term, spot, swaps: new Map(behind.map((one) => [one.term, one.bestKey])) },
    }
  })
}

/** What a row tells its screen. */
export function swapOf(row: SwapRow): StockCodeKey {
  const { prod_code, finance_mic, hq_type_code, prod_name, display_prod_code } = row
  return { prod_code, finance_mic, hq_type_code, prod_name, display_prod_code }
}

/** In ms. Who steps through the pairs with a key wants only the swaps of the last one. */
const SETTLING = 50

/** The rows of a block. `name` is their panel's, for the log. */
export function useSwapRows(
  name: string,
  block: () => SwapBlock | undefined,
  order: () => TableOrder | undefined = () => undefined,
) {
  const list = useLoad(
    () => block() && { block: block()!, order: order() },
    async ({ block, order }, handle) => {
      await pause(SETTLING)
      handle.signal.throwIfAborted()
      const query = { ...order, __abortController__: handle }
      return swapRowsOf(block, await tenorsOfBlock(block.code, query))
    },
  )
  useNewMarketDay(() => splitKey(block()?.spot ?? '').finance_mic, name, list.reload)
  return list
}
