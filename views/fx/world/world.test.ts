import { expect, it } from 'vitest'
import { cellWriter } from '@/components/quotes/live_table/cells'
import { NO_VALUE, type SnapshotRecord } from '@/contract/security'
import { words } from '@/dictionaries/words'
import { changeRules } from './bidColumns'
import { currencyTabs, pairCodeOf } from './currencyTabs'

it.each([
  [{}, '0.0100 1.00'],
  [{ open_px: NO_VALUE }, '0.0100 --'],
  [{ px_change: NO_VALUE }, '-- 1.00'],
  [{ last_px: NO_VALUE }, '0.0200 2.00'],
  [{ business_final_px: NO_VALUE }, '0.0200 --'],
  [{ business_final_px: 0 }, '1.0100 --'],
])('a bid with %j has changed by %s', (change, written) => {
  const bid = { last_px: 1.01, business_final_px: 1, open_px: 1, px_change: 0.02, ...change }
  const quote = { tick_size: 4, business_data_grp: [null, null, bid] } as unknown as SnapshotRecord
  const cells = ['px_change_buy_market', 'px_change_rate_buy'].map((id) =>
    cellWriter({ id, name: '', ...changeRules[id] })({ row: {}, quote, quoteOf: () => quote }),
  )
  expect(cells.map(({ content }) => content).join(' ')).toBe(written)
})

const pairs = words('NZDMXN TWDUSD SGDJPY NZDUSD EURUSD').map((code) => {
  return { prod_code: `${code}.ZIVE`, finance_mic: 'RDNQ', hq_type_code: 'FSQ' }
})
const rowsOf = (tab: string) => currencyTabs.find(({ name }) => name === tab)!.pick(pairs)

it('keeps a place for each main pair, and gives the other bases a tab together', () => {
  const main = rowsOf('主要货币')
  expect(main).toHaveLength(64)
  expect(main.filter(({ isMissing }) => !isMissing)).toEqual([pairs[4], pairs[3], pairs[0]])
  expect(rowsOf('其他').map(pairCodeOf)).toEqual(words('NZDMXN SGDJPY NZDUSD'))
})
