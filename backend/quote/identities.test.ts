import { beforeAll, describe, expect, it } from 'vitest'
import type { FieldValue } from '@/contract/security'
import { stoppedMarket, type StoppedMarket } from '../testing/market'
import { candles } from './history'

/** What the back end answers in one place and again in another. Each of these is asked at every moment below. */

type Row = Record<string, FieldValue>

/** The bars of a security as records, the oldest first. */
function barsOf({ source }: StoppedMarket, prod_code: string, params: object): Row[] {
  const fields = 'preclose_px,open_px,high_px,low_px,close_px,business_amount,settlement'
  const table = candles(source, { prod_code, fields, ...params })
  return (table[prod_code] as FieldValue[][]).map((row) =>
    Object.fromEntries(row.map((value, place) => [table.fields[place]!, value])),
  )
}

const identities: Record<string, (at: StoppedMarket) => void> = {
  "a bond's yields count a hundredth of the yuan that its net prices count"(at) {
    const bond = 'CN260008.T.BONDCFES'
    const [, yields, prices] = at.read<Record<string, number>[]>(bond, 'business_data_grp')
    const [ofYields, ofPrices] = [1, 2].map((business_type) =>
      barsOf(at, bond, { business_type, data_count: 3 }).at(-1)!,
    )
    expect(yields!.business_amount).toBeGreaterThan(0)
    expect(yields!.business_amount).toBe(100 * prices!.business_amount!)
    expect(ofYields!.business_amount).toBe(yields!.business_amount)
    expect(ofPrices!.business_amount).toBe(prices!.business_amount)
  },
}

describe.each([
  ['in the morning', { date: 20261225, clock: '10:30' }],
  ['in the evening', { date: 20261224, clock: '22:45' }],
  ['after the close, with another seed', { date: 20260612, clock: '15:20', seed: 7 }],
])('%s', (_, moment) => {
  let at: StoppedMarket
  beforeAll(() => void (at = stoppedMarket(moment)))
  it.each(Object.entries(identities))('%s', (_name, check) => check(at))
})
