/*
 * Checks the spreads between offshore and onshore rates, for spot and for swaps, and the forwards
 * computed on the way. Rows are built by the real functions and written through the real cell
 * writer, so an expected string covers value, decimals and colour at once. The quotes are a plain
 * record by security key, which stands in for live data.
 */
import { expect, it, vi } from 'vitest'
import { cellWriter } from '@/components/quotes/live_table/cells'
import type { LiveColumn } from '@/components/quotes/live_table/columns'
import { NO_VALUE, type SnapshotRecord, type StockCodeKey } from '@/contract/security'
import { keyOf } from '@/dictionaries/identity/securities'
import type { SpotRow } from '../spot/pairs'
import { cnhSwaps, goldSwaps, rmbSwaps } from '../swaps/markets'
import { swapRowsOf, type SwapBlock } from '../swaps/tenors'
import { dollarSwaps } from './quotes'
import { spotSpreadColumns, spotSpreadsOf, swapSpreadColumns, swapSpreadsOf } from './spreads'

vi.mock('@/app_shell/zuf', () => ({ zuf: {} }))

type Quotes = Record<string, object | undefined>

/**
 * The position in the array is the group's number: bid is 2 and offer 3. Later fields override the
 * earlier ones, which lets a case take the time away.
 */
const sided = (bid: number, offer: number, tick_size: number, more = {}) => ({
  tick_size,
  data_timestamp: 93_000_000,
  business_data_grp: [null, null, { last_px: bid }, { last_px: offer }],
  ...more,
})

/** A row as it reads, from one of its columns on. */
function written<Row extends StockCodeKey>(
  columns: readonly LiveColumn<Row>[],
  row: Row,
  quotes: Quotes,
) {
  const quoteOf = (key?: string) => quotes[key!] as SnapshotRecord | undefined
  return columns.map((column) => {
    // A column may read another security than its row's, and then names the key itself.
    const quote = quoteOf(column.code ? column.code(row) : keyOf(row))
    const { content, class: color } = cellWriter(column)({ row, quote, quoteOf })
    return [content, color].filter(Boolean).join(' ')
  })
}

/**
 * The best key must match a key in the quotes, as the spread looks the onshore price up by it.
 */
const onshore = (money_type: string): SpotRow => ({
  prod_code: `${money_type}.T`,
  finance_mic: 'FXCFES',
  hq_type_code: 'FSRH',
  prod_name: '美元对人民币外汇即期行情',
  display_prod_code: money_type,
  money_type,
  dealType: 'inquiry',
  bestKey: `${money_type}.Q.FXCFES`,
})

// USDCNY is listed last but comes first, as the offshore list sets the order. THBCNH would need
// THBCNY, so CNYTHB finds no partner, and CNYRUB has no offshore pair at all.
it('pairs only what is quoted in one direction, in the offshore order', () => {
  const rows = spotSpreadsOf(['CNYKRW', 'CNYMYR', 'CNYRUB', 'CNYTHB', 'USDCNY'].map(onshore))
  expect(rows.map((row) => row.display_prod_code)).toEqual(['USDCNH', 'CNHKRW'])
})

// In the first case 7.1234 less 7.12 makes 34 pips. In the second, 7.12346 is shown as 7.1235,
// which makes a whole pip below and not 0.6. A contract unit of 100 against 1 leaves both sides
// without a spread.
it.each([
  [sided(7.12, 7.1238, 4), ['34.00 increase', '0.00 flat']],
  [sided(7.12346, NO_VALUE, 4), ['-1.00 decrease', '--']],
  [sided(7.12, 7.1238, 4, { contract_unit: 100 }), ['--', '--']],
  [undefined, ['--', '--']],
])('takes the onshore price, as it is shown, off the offshore one', (quote, spreads) => {
  const [row] = spotSpreadsOf([onshore('USDCNY')])
  const quotes = { 'USDCNH.ZIVE.RDNQ': sided(7.1234, 7.1238, 4), 'USDCNY.Q.FXCFES': quote }
  const [, name, ...figures] = written(spotSpreadColumns, row!, quotes)
  expect([name, ...figures]).toEqual(['美元对人民币离岸在岸价差', ...spreads])
})

/**
 * The rows hold only the fields needed here, hence the cast.
 */
const swapsOf = (block: SwapBlock, ending: string, ...terms: string[]) =>
  swapRowsOf(
    block,
    terms.map((business_term) => ({
      prod_code_all: `${block.pair}SWAP${business_term}.${ending}`,
      business_term,
    })) as never,
  )

/**
 * Only 1M is on both shores; SPOT and ON each stand alone and must not give a row.
 */
const abroad = swapsOf(dollarSwaps.offshore, 'ZIVE.RDNQ', 'SPOT', '1M')
const atHome = swapsOf(dollarSwaps.inquiry, 'T.FXCFES', 'ON', '1M')
const quotes: Quotes = {
  'USDCNH.ZIVE.RDNQ': sided(7.10001, 7.10101, 5),
  'USDCNHSWAP1M.ZIVE.RDNQ': sided(-150, -140, 1),
  'USDCNY.Q.FXCFES': sided(7.1, 7.1004, 4),
  'USDCNYSWAP1M.Q.FXCFES': sided(-120.04, -116, 2),
  'USDCNYSWAPON.Q.FXCFES': sided(-3, -2, 2),
  'USDCNYFWD1M.T.FXCFES': { tick_size: 4, business_final_px: 7.0888 },
  'USDCNYFWDTOD.T.FXCFES': { tick_size: 4 },
}

// The bid points differ by -150 + 120.04 = -29.96. The offshore forward bid is 7.10001 - 0.0150 =
// 7.08501; the onshore one is 7.1 - 0.012004, rounded to 7.0880, which leaves -0.00299 with the
// five decimals of the offshore side.
it('has the spreads of the terms of both shores, as fine as the finer one', () => {
  const rows = swapSpreadsOf(abroad, atHome)
  expect(rows.map((row) => written(swapSpreadColumns, row, quotes))).toEqual([
    ['1M', '-29.96 decrease', '-24.00 decrease', '-0.00299 decrease', '-0.00179 decrease'],
  ])
  expect(written(cnhSwaps.columns, abroad[1]!, quotes).slice(4)).toEqual([
    '7.08501 increase',
    '7.08701 decrease',
  ])
})

it.each([
  ['with all their inputs', rmbSwaps, 1, {}, ['7.0880 decrease', '7.0888 flat']],
  [
    "before the forward's own record",
    rmbSwaps,
    1,
    { 'USDCNYFWD1M.T.FXCFES': undefined },
    ['--', '--'],
  ],
  ['of today in a list without tomorrow', rmbSwaps, 0, {}, ['--', '--']],
  [
    'of gold from points without a time',
    goldSwaps,
    1,
    { 'USDCNYSWAP1M.Q.FXCFES': sided(-120, -116, 2, { data_timestamp: 0 }) },
    ['--', '--'],
  ],
])('shows onshore forwards %s', (_, { columns }, index, changes, expected) => {
  // These two cells are the forward's bid and offer.
  expect(written(columns, atHome[index]!, { ...quotes, ...changes }).slice(9, 11)).toEqual(expected)
})
