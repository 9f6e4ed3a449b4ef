/*
 * Loads the option terms and the currency pairs together, settles on the user's stored pair, and
 * derives two tables of securities from them. The chosen pair keys a second load, whose kinds
 * become the columns of the quotes. So the quotes wait for both loads, while the deals need only
 * the first.
 */
import { computed, watch } from 'vue'
import { useStored } from '@/app_shell/storage/useStored'
import { usageTracker } from '@/app_shell/tracking/usageTracker'
import { stateOfChain, useLoad } from '@/components/common/load/useLoad'
import { useNewDayInSight } from '@/components/quotes/shared/useNewMarketDay'
import type { SnapshotRecord } from '@/contract/security'
import { namedAsTheyAre, offered } from '@/dictionaries/choices'
import { membersOfMarket } from '@/market_data/requests/members'
import { membersByTerm } from '@/market_data/requests/optionBlocks'
import { interbankSecurity, MARKET } from './tables'

const USUAL_PAIR = 'USDCNY'

/**
 * Of "USDCNY.X", index 0 gives "USDCNY" and index 1 gives "X"; a code with too few dots gives an
 * empty string.
 */
const piecesOfCodes = (rows: readonly SnapshotRecord[], index: number) =>
  rows.map(({ prod_code }) => prod_code.split('.')[index] ?? '')

/** The terms of the dollar serve every pair. */
async function loadLists() {
  const [terms, pairs] = await Promise.all([
    membersByTerm([`${USUAL_PAIR}.OPT.T.NT.XBFX`]),
    membersOfMarket('XBFX.FXOPT.T.NT'),
  ])
  return { terms: terms.map(({ term }) => term), pairs: namedAsTheyAre(piecesOfCodes(pairs, 0)) }
}

/** The pairs whose options the banks quote, and of the chosen one the securities of its quotes and of its deals. */
export function usePairLists() {
  const lists = useLoad(() => MARKET, loadLists, {
    isEmpty: ({ terms, pairs }) => !terms.length || !pairs.length,
  })
  const pairs = computed(() => lists.data.value?.pairs)
  const terms = computed(() => lists.data.value?.terms ?? [])

  const stored = useStored('fx.option.volatility.currency', USUAL_PAIR, { per: 'user' })
  // Undefined until the stored choice has been read, so that the default is not taken for the
  // user's own.
  const pair = computed(() =>
    stored.isRead.value ? offered(pairs.value, stored.value, USUAL_PAIR) : undefined,
  )

  const kinds = useLoad(
    () => pair.value?.value,
    async (chosen) => piecesOfCodes(await membersOfMarket(`FXBK.${chosen}.OPT.Q.NT`), 1),
  )
  // Waits for the kinds and not for the click, so a pair is reported once its kinds are there.
  watch(kinds.data, (loaded) => {
    const eventName = 'fx_option_volatility_select_variety'
    const currency_pair = pair.value?.value
    if (loaded) void usageTracker.trackFxOptionVolatilitySelectVariety({ eventName, currency_pair })
  })

  // Pair USDCNY, kind "K" and term "1M" make "USDCNYK1M.Q". Without a pair or its kinds there are
  // no rows.
  const quoteRows = computed(() => {
    const [chosen, columns] = [pair.value?.value, kinds.data.value]
    if (!chosen || !columns) return []
    return terms.value.map((title) => ({
      title,
      securities: columns.map((kind) => interbankSecurity(`${chosen}${kind}${title}.Q`, title)),
    }))
  })
  const dealRows = computed(() => {
    const chosen = pair.value?.value
    return chosen ? terms.value.map((term) => interbankSecurity(`${chosen}OPT${term}`, term)) : []
  })

  const quotes = stateOfChain(lists, kinds)
  useNewDayInSight(MARKET, '外汇期权最优报价', kinds.reload)
  useNewDayInSight(MARKET, '外汇期权成交价', lists.reload)

  return {
    pairs,
    pair,
    // Writing the stored value is enough: `pair` follows it, and the kinds follow `pair`.
    choosePair: (chosen: string) => (stored.value = chosen),
    kinds: computed(() => kinds.data.value ?? []),
    quoteRows,
    quoteState: quotes.state,
    dealRows,
    dealState: lists.state,
    reload: quotes.reload,
  }
}
