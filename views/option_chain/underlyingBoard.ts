/*
 * Builds the tabs of a board that lists the underlyings of exchange-listed options. A tab's lookup
 * asks for each of its markets at once, turns the answers into code and market pairs, and joins
 * them into one list.
 */
import { zuf } from '@/app_shell/zuf'
import type { BoardDescription, Lookup } from '@/components/screens/boards/description'
import { listOf } from '@/components/screens/boards/lookups'
import { recordsIn } from '@/contract/kinds'
import { answeredRecords } from '@/market_data/requests/answeredRecords'

interface Underlyings {
  finance_mic_grp?: { prod_grp?: { underlying: string; underlying_hq_type_code: string }[] }[]
}

async function underlyingsOf(en_finance_mic: string) {
  const { data } = await zuf.api.fin.quote.getUnderlying({ en_finance_mic })
  // One exchange is asked for at a time, so only the first record of the answer is read.
  const [market] = answeredRecords((data as Underlyings | undefined)?.finance_mic_grp)
  return recordsIn(market?.prod_grp).map((one) => ({
    prod_code: one.underlying,
    finance_mic: one.underlying_hq_type_code,
  }))
}

/**
 * Nothing is requested until the returned function is called. Promise.all keeps the order in which
 * the markets are given, whichever answers first, and a single failed request fails the whole
 * list.
 */
const underlyings =
  (...markets: string[]): Lookup =>
  async () =>
    listOf((await Promise.all(markets.map(underlyingsOf))).flat())

/** What the listed options are written on, by their exchange. */
export const OptionSubjectQuote: BoardDescription = {
  tabs: Object.entries({
    股指期权标的: underlyings('CCFX-O'),
    商品期权标的: underlyings('XSGE-O', 'XDCE-O', 'XZCE-O', 'XGFE-O'),
    上期所期权标的: underlyings('XSGE-O'),
    上能源期权标的: underlyings('XINE-O'),
    大商所期权标的: underlyings('XDCE-O'),
    郑商所期权标的: underlyings('XZCE-O'),
    广期所期权标的: underlyings('XGFE-O'),
  }).map(([name, list]) => ({ name, list })),
  params: { category: 3011 },
  options: { rightMenuIds: [1, 2, 3, 4, 7] },
  highlight: 'atStart',
  restartsWithTab: true,
}
