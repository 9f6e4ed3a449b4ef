/*
 * Ranks lists through sortSecurities and sortBlock and checks the order in which the rows come
 * back. The answers carry only names, so most tests take the row keys and read the ranked column
 * again by another call to see whether its values fall. One market serves most tests; those that
 * need another clock, or days not yet built, make their own. The last test is about prepareSort,
 * which does the slow work ahead of a ranking.
 */
import { setImmediate } from 'node:timers/promises'
import { describe, expect, it } from 'vitest'
import { NO_VALUE } from '@/contract/security'
import { quoteBoardTableFields, unrankedFields } from '@/dictionaries/fields/boardColumns'
import { words } from '@/dictionaries/words'
import { stoppedMarket } from '../testing/market'
import { extendedTable } from './extras/extendedHours'
import { columnValues } from './rankings'
import { prepareSort, sortBlock, sortSecurities } from './sort'
import { findAsked } from './source'

const { source, read } = stoppedMarket({ date: 20261225 })
/**
 * Keys keep their ranked order because texts such as 600519.XSHG are no array indices, which an
 * object would list first. What a test passes is spread last and so replaces the defaults.
 */
const keysOf = (params: Record<string, string | number>) => {
  const { fields: _, ...rows } = sortSecurities(source, {
    sort_field_name: 'prod_code',
    fields: 'prod_name',
    ...params,
  })
  return Object.keys(rows)
}

it('ranks named securities by their codes, both ways', () => {
  // Named securities have no standing order to keep, so the codes are compared upwards, too. The
  // market counts as part of the key: 000001.XSHE comes before 000001.XSHG.
  const named = ['600519.XSHG', '000001.XSHE', '510300.XSHG', '000001.XSHG']
  const upwards = ['000001.XSHE', '000001.XSHG', '510300.XSHG', '600519.XSHG']
  const ranked = (sort_type: number) => keysOf({ en_prod_code: named.join(), sort_type })
  expect([ranked(0), ranked(1)]).toEqual([upwards, upwards.toReversed()])
})

it('ranks by what no push has: how busy a contract is, and trades after the close', () => {
  const isSorted = (values: number[]) => values.every((value, i) => !i || value <= values[i - 1]!)
  const ranked = (en_hq_type_code: string, sort_field_name: string) =>
    keysOf({ en_hq_type_code, sort_field_name, sort_type: 1 })

  const contracts = ranked('XDCE', 'speculation_degree')
  // Without open interest the division gives NaN or Infinity. The filter below drops these, since
  // a single NaN fails every comparison.
  const busyness = contracts.map((key) => read(key, 'business_amount') / read(key, 'amount'))
  expect(isSorted(busyness.filter(Number.isFinite))).toBe(true)

  const shares = ranked('XNAS', 'post_change_rate')
  const { fields, ...rows } = extendedTable(source, shares)
  const index = fields.indexOf('post_change_rate')
  expect(
    isSorted(shares.map((key) => Number((rows as Record<string, unknown[]>)[key]![index]))),
  ).toBe(true)
})

it('prices before the opening move, and ever more is traded at them', () => {
  const rows = ['22:00', '22:10', '22:20'].map((clock) => {
    const at = stoppedMarket({ date: 20261223, clock }).source
    const { fields, ...table } = extendedTable(at, ['AAPL.XNAS'])
    const [row] = Object.values(table) as number[][]
    return ['prev_last_px', 'pre_volume'].map((field) => row![fields.indexOf(field)]!)
  })
  expect(new Set(rows.map(([price]) => price)).size).toBeGreaterThan(1)
  const volumes = rows.map(([, volume]) => volume!)
  // Holds only if the volumes strictly rise: 5, 5, 9 would lose a 5 in the set, and 9, 5 would be
  // turned round.
  expect(volumes).toEqual([...new Set(volumes)].sort((a, b) => a - b))
})

it("begins a futures exchange's list with a main contract", () => {
  // Upwards by code, a market's list stays as it stands unless it begins with a currency, so this
  // is the list's own first entry.
  expect(keysOf({ en_hq_type_code: 'XDCE', sort_type: 0 })[0]).toMatch(/888\.XDCE$/)
})

const shares = { en_prod_code: '600519.XSHG,000001.XSHE,300750.XSHE,601318.XSHG,000333.XSHE' }

describe('ranks by what boards show beside the quote', () => {
  it.each([
    ['dividend_ratio', shares],
    ['buy_price_2', shares],
    ['sell_size_5', shares],
    ['optimal_buy_last_px', { prod_code: 'TSY.Q.XBBD' }],
    ['maturity', { prod_code: 'TSY.Q.XBBD' }],
    ['ca_asr_rationg', { prod_code: 'MTN.Q.XBBD' }],
    ['contract_month', { en_hq_type_code: 'XSGE' }],
    ['rr_in_singleyear', { en_hq_type_code: 'XSHG.EM.ETF' }],
  ])('%s', (sort_field_name, list) => {
    const answer = 'prod_code' in list ? sortBlock : sortSecurities
    const asked = { ...list, sort_field_name, sort_type: 1, fields: 'prod_name' }
    const { fields: _, ...rows } = answer(source, asked)
    const values = columnValues(source, findAsked(source, Object.keys(rows)), sort_field_name, 0)
    // Cuts off the rows without a value, which rank last: with two values and three empty rows,
    // the last known index is 1 and two values stay. If all are empty nothing stays, and the next
    // check fails.
    const known = values.slice(0, values.findLastIndex((value) => value !== NO_VALUE) + 1)
    expect(new Set(known).size).toBeGreaterThan(3)
    // Compares as the ranking does, numbers by size and other texts by letters; as texts, 9 would
    // stand above 10.
    const isBefore = (a: unknown, b: unknown) =>
      Number.isNaN(Number(a)) ? String(a) >= String(b) : Number(a) >= Number(b)
    expect(known.every((value, i) => !i || isBefore(known[i - 1], value))).toBe(true)
  })

  it('and by every column that boards sort by: one that nobody can read would leave the old order', () => {
    const keys = words(`
      600519.XSHG NVDA.XNAS 110082.XSHG 510500.XSHG 000300.XSHG CU888.XSGE CU2703.XSGE 10012117.XSHO
    `)
    /** The best prices are ranked under other names; the others stand empty in this market, or until the close. */
    const unread = words(`
      buy_price sell_price buy_size sell_size floating_index fund_expire_date settlement
    `)
    const isLevel = (id: string) => /^(buy|sell)_\w+_\d+$/.test(id)
    const asked = findAsked(source, keys)
    const isEmpty = (id: string) =>
      columnValues(source, asked, id, 0).every((value) => value === NO_VALUE || value === '')
    const ids = quoteBoardTableFields
      .map(({ id }) => id)
      .filter((id) => !isLevel(id) && !unrankedFields.has(id))
    // Unknown keys are dropped silently, which would leave a kind of security out of the check
    // below.
    expect(asked).toHaveLength(keys.length)
    expect(ids.filter(isEmpty)).toEqual(unread)
  })

  it('and lists all where the column is empty', () => {
    // Two empty rows both have the key Infinity, whose difference is NaN; the comparison then
    // falls back to their old places, and no row is lost.
    expect(keysOf({ ...shares, sort_field_name: 'delta_index' })).toHaveLength(5)
  })

  it('and refuses a field that it does not know: an order of its own would pass for the wanted one', () => {
    expect(() => keysOf({ ...shares, sort_field_name: 'no_such_field' })).toThrow('no_such_field')
  })
})

it('lets other calls through while the first ranking by a year is worked out', async () => {
  const fresh = stoppedMarket({ date: 20261223 }).source
  const query = { en_hq_type_code: 'XSHG.ESA', sort_field_name: 'w52_high_px' }
  // The race is won by prepareSort only if it is done before the event loop's next turn. Losing
  // does not stop it: the work goes on behind the other call.
  const first = () => Promise.race([prepareSort(fresh, query), setImmediate('another call')])
  expect(await first()).toBe('another call')
  await prepareSort(fresh, query)
  // On a busy computer even what is ready may take more than its turn.
  await expect.poll(first).toBeUndefined()
})
