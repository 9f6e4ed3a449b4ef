import { expect, it } from 'vitest'
import { stoppedMarket } from '../testing/market'
import { extendedTable } from './extras/extendedHours'
import { sortSecurities } from './sort'

const { source, read } = stoppedMarket({ date: 20261225 })
const keysOf = (params: Record<string, string | number>) => {
  const { fields: _, ...rows } = sortSecurities(source, {
    sort_field_name: 'prod_code',
    fields: 'prod_name',
    ...params,
  })
  return Object.keys(rows)
}

it('ranks named securities by their codes, both ways', () => {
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
  const busyness = contracts.map((key) => read(key, 'business_amount') / read(key, 'amount'))
  expect(isSorted(busyness.filter(Number.isFinite))).toBe(true)

  const shares = ranked('XNAS', 'post_change_rate')
  const { fields, ...rows } = extendedTable(source, shares)
  const place = fields.indexOf('post_change_rate')
  expect(
    isSorted(shares.map((key) => Number((rows as Record<string, unknown[]>)[key]![place]))),
  ).toBe(true)
})

it("begins a futures exchange's list with a main contract", () => {
  expect(keysOf({ en_hq_type_code: 'XDCE', sort_type: 0 })[0]).toMatch(/888\.XDCE$/)
})
