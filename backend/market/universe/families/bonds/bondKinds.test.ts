/*
 * Checks the lists of bonds and the fields of their records against one market that the tests
 * share, its clock stopped at a moment of one day. A test asks for a list by its type, then reads
 * the numbered field groups of the codes that come back, in several cases against another record
 * of the same bond. The clock is put back before each test, so one that moves it leaves the next
 * at the same minute.
 */
import { beforeEach, expect, it } from 'vitest'
import { NO_VALUE } from '@/contract/security'
import { sortSecurities } from '../../../../quote/sort'
import { stoppedMarket } from '../../../../testing/market'
import { ticksOf } from '../../../trading/ticks'

type Group = Record<string, number>

const at = stoppedMarket({ date: 20261225 })
const start = at.market.clock.now()
beforeEach(() => at.market.clock.set(start))

/**
 * The reply holds `fields` beside one entry per code, so once that is set aside the order of the
 * keys is the order of the ranking.
 */
function listOf(type: string, query: object = {}) {
  const asked = { en_hq_type_code: `BONDCFES.${type}`, ...query }
  const { fields, ...rows } = sortSecurities(at.source, asked)
  return { fields: fields as string[], keys: Object.keys(rows), rows: Object.values(rows) }
}
const groupsOf = (key: string) => at.read<Group[]>(key, 'business_data_grp')

it('lists some hundreds of quoted bonds, and all that deal, by their numbers', () => {
  for (const type of ['FBCR', 'BCLR']) {
    const { keys, rows } = listOf(type, { fields: 'data_description,hq_type_code' })
    expect(keys.length).toBeGreaterThan(200)
    expect(keys.length).toBeLessThan(1000)
    expect(rows[0]).toEqual([/\d+/.exec(keys[0]!)![0], `BONDCFES.${type}`])
  }
  const numbers = listOf('FBR', { fields: 'data_description' }).rows.flat()
  expect(numbers.length).toBeGreaterThan(600)
  expect(numbers.filter((number) => number === 'NULL')).toHaveLength(1)
})

it.each([
  ['FBCR', 7, 0],
  ['FBR', 1, 1],
])('ranks %s by group %i across pages, with the gaps last', (type, index, sort_type) => {
  const order = { sort_business_index: index, sort_field_name: 'last_px', sort_type }
  // The second page starts at 300, where the first ends, so both must be cut from one ranking for
  // the joined yields to come out in order.
  const keys = [0, 300].flatMap(
    (start_pos) =>
      listOf(type, { ...order, fields: 'prod_code', start_pos, data_count: start_pos ? 9999 : 300 })
        .keys,
  )
  const yields = keys.map((key) => groupsOf(key)[index]!.last_px!)
  const known = yields.filter((one) => one !== NO_VALUE).sort((a, b) => (sort_type ? b - a : a - b))
  expect(known.length).toBeGreaterThan(300)
  // There must be gaps among the yields, or the next check would say nothing about where they go.
  expect(known.length).toBeLessThan(yields.length)
  expect(yields.slice(0, known.length)).toEqual(known)
})

it('tells the amount and the side of the last deal, also in the lists that repeat it', () => {
  const keys = listOf('FBSCR').keys.filter((_, index) => index % 9 === 0)
  const sides = keys.map((key) => {
    const deals = at.securityOf(key.replace('.DQ.', '.T.'))
    const tick = ticksOf(at.market, deals, at.market.moment(deals).dayIndex).at(-1)
    const [, yields] = groupsOf(key)
    // Both records must show the same group 1, whether there was a deal or not. Only a kind with
    // `deals` is then held to its last tick, whose turnover is told in hundredths: 0.5 becomes 50.
    expect(yields, key).toEqual(groupsOf(key.replace('.DQ.', '.T.'))[1])
    // A busy bond's beat may be told as two ticks.
    if (tick && deals.kind.deals)
      expect(yields, key).toMatchObject({
        last_business_balance: Math.round(tick.turnover * 100),
        bs_type: [1, 4, 0][tick.side],
      })
    return yields!.bs_type
  })
  // With deals on one side only, the other side's number would go untested.
  expect(sides).toEqual(expect.arrayContaining([1, 4]))
})

it('lets anonymous quotes hear of a move a quarter of an hour late', () => {
  const dealsOf = (key: string) => key.replace('.XQ.', '.T.')
  // A price that is set holds from the last deal on.
  const key = listOf('BCLR').keys.find((one) => !at.securityOf(dealsOf(one)).kind.deals)!
  const deals = dealsOf(key)
  const bid = () => groupsOf(key)[2]!.last_px!
  expect(at.read(key, 'data_timestamp')).toBe(135500000)
  const before = at.read(deals)
  at.setPrice(deals, before + 3)
  at.market.clock.set(start + 12 * 60_000)
  // Group 2 is the bid as a net price, a little off the last deal. After a move of 3, the bounds
  // of 1 and 2 leave room for that and still tell the old price from the new.
  expect(bid()).toBeLessThan(before + 1)
  // Counted from the start again, not from the 12 minutes set before.
  at.market.clock.set(start + 17 * 60_000)
  expect(bid()).toBeGreaterThan(before + 2)
})

it('prices a dozen forwards near their bonds', () => {
  const { keys, fields } = listOf('FBFR')
  expect(keys).toHaveLength(12)
  expect(fields).toEqual(expect.arrayContaining(['prod_name', 'contract_type']))
  for (const key of keys) {
    // A forward's description is the number of its bond, from which the code of the bond's own
    // record is put together.
    const bond = `CN${at.read(key, 'data_description')}.RV.BONDCFES`
    expect(at.read(key, 'data_name')).toBe(at.read(bond, 'data_name'))
    expect(Math.abs(groupsOf(key)[1]!.last_px! - groupsOf(bond)[1]!.last_px!)).toBeLessThan(0.1)
  }
})

it('lends for fees whose mean lies within the day, and for one term not at all', () => {
  const terms = listOf('FBLR').keys.map(groupsOf)
  const traded = terms.filter(([, fees]) => fees!.last_px !== NO_VALUE)
  // The one without fees is `L9M`, which is silent on the day the market is started.
  expect(traded).toHaveLength(terms.length - 1)
  for (const [, fees, means] of traded) {
    expect(means!.last_px).toBeGreaterThanOrEqual(fees!.low_px!)
    expect(means!.last_px).toBeLessThanOrEqual(fees!.high_px!)
  }
  // The term without deals is looked at here too, so it needs a final fee as well. The premium in
  // a fee runs from about 0.02 overnight to 0.45 at 365 days, and a share of the repo rate comes
  // on top.
  for (const { business_final_px } of terms.flatMap((groups) => groups.slice(1))) {
    expect(business_final_px).toBeGreaterThan(0.15)
    expect(business_final_px).toBeLessThan(0.9)
  }
})
