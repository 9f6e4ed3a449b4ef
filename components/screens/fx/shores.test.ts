// @vitest-environment happy-dom
import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { nextTick, shallowReactive } from 'vue'
import { NO_VALUE, type SnapshotRecord } from '@/contract/security'
import { bidChange, bidChangeRate } from './bids'
import OffshoreRmbSnapshot from './OffshoreRmbSnapshot.vue'
import { OFFSHORE, shoreRows } from './shores'

/**
 * The mock reads this map just when `get` is called, long after loading, so it needs no hoisting.
 * Being reactive, it makes a mounted panel render again when a quote is set.
 */
const pushed = shallowReactive(new Map<string, SnapshotRecord>())
vi.mock('@/components/quotes/detail/usePanelQuotes', () => ({
  usePanelQuotes: (codes: () => string[]) => ({
    get: (key: string) => (codes().includes(key) ? pushed.get(key) : undefined),
  }),
}))
vi.mock('@/app_shell/utils/securities', () => ({ getCurrStockOptional: () => false }))

/**
 * The bid sits at index 2 and the offer at index 3. The previous price of 7.1 comes before the
 * spread, so a case can replace it.
 */
const quote = (bid: object, offer = 7.2) =>
  ({
    tick_size: 4,
    business_data_grp: [null, null, { business_final_px: 7.1, ...bid }, { last_px: offer }],
  }) as unknown as SnapshotRecord

// In the first case 7.171 - 7.1 = 0.071, which is 1% of 7.1, and the sent change of 1 is ignored.
// Without a last price the sent change is used. A previous price of 0 still gives a change, but no
// rate.
it.each([
  [{ last_px: 7.171, px_change: 1 }, 0.071, 1],
  [{ last_px: NO_VALUE, px_change: 0.071 }, 0.071, 1],
  [{ last_px: NO_VALUE, px_change: NO_VALUE }, undefined, undefined],
  [{ last_px: 7, business_final_px: 0 }, 7, undefined],
])('works out the change of a bid %j', (bid, change, rate) => {
  const figures = [bidChange(quote(bid)), bidChangeRate(quote(bid))]
  // Rounding removes the remainders of binary subtraction, and `one &&` lets undefined through.
  expect(figures.map((one) => one && Number(one.toFixed(6)))).toEqual([change, rate])
})

// For the bids 7.1234 - 7.11 = 0.0134, or 134 points; for the offers 7.124 - 7.1243 gives -3. With
// one quote the unit stays beside the dashes, with none it goes.
it('tells onshore less offshore in basis points', () => {
  const [offshore, onshore] = [quote({ last_px: 7.11 }, 7.1243), quote({ last_px: 7.1234 }, 7.124)]
  const spread = (...quotes: [SnapshotRecord?, SnapshotRecord?]) =>
    shoreRows(quotes[0], quotes[1])[2]![2]!.content
  expect(spread(offshore, onshore)).toMatchObject({
    buy_px: '134',
    buyUpColor: true,
    sell_px: '-3',
    sellDownColor: true,
    unit: ' BP',
  })
  expect(spread(offshore)).toMatchObject({ buy_px: '--', sell_px: '--', unit: ' BP' })
  expect(spread()).toMatchObject({ buy_px: '--', unit: '' })
})

// The change is -0.00001. Its colour must follow the rounded text, not the raw sign.
it('writes a change that rounds to nothing without a sign', () => {
  const [row] = shoreRows(quote({ last_px: 7.09999 }), undefined)
  expect(row!.slice(3, 5)).toEqual([
    { content: '0.0000', class: 'flat' },
    { content: '0.00%', class: 'flat' },
  ])
})

// The second quote has prices that would give a change of 0.2, yet the snapshot shows dashes for
// it and leaves the rate of the first quote standing.
it("keeps the snapshot's last rate while a quote tells no change", async () => {
  const snapshot = mount(OffshoreRmbSnapshot)
  async function push(bid: object) {
    pushed.set(OFFSHORE, quote(bid))
    await nextTick()
    return snapshot
      .findAll('dd')
      .map((value) => value.text())
      .slice(1, 4)
  }
  expect(await push({ last_px: 7.171, px_change: 0.071 })).toEqual([
    '7.1710/7.2000',
    '0.0710',
    '1.00%',
  ])
  expect(await push({ last_px: 7.3, px_change: NO_VALUE })).toEqual([
    '7.3000/7.2000',
    '--',
    '1.00%',
  ])
})
