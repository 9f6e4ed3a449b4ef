/*
 * Feeds quotes one after another through `quoteWriter` into a single row and looks at what the row
 * holds in the end. The order of the quotes matters, since a row keeps earlier values until a
 * later quote replaces or clears them. Further tests cover the marks for rises and falls, the
 * offers remembered from a twin, and the prefixed second security.
 */
import { describe, expect, it } from 'vitest'
import { NO_VALUE, type SnapshotRecord } from '@/contract/security'
import { quoteWriter, toLiveRow } from './quoteWriter'

const share = { prod_code: '600000', finance_mic: 'XSHG', hq_type_code: '' }
/**
 * The given fields come last, so a case can replace the key and the type too.
 */
const quoteOf = (fields: object) =>
  ({
    prod_code: '600000',
    prod_code_all: '600000.XSHG',
    hq_type_code: 'XSHG.ESA.M',
    ...fields,
  }) as SnapshotRecord

/**
 * Any truthy `backgroundRemind` makes a column watched, so here every one can be marked.
 */
const fieldsNamed = (...ids: string[]) => ids.map((id) => ({ id, backgroundRemind: 1 }))

/** A row after some quotes. */
function written(ids: string[], ...quotes: object[]) {
  const write = quoteWriter(fieldsNamed(...ids))
  const row = toLiveRow(share)
  for (const quote of quotes) write(row, quoteOf(quote))
  return row
}

/**
 * Four entries make a level, of which the reader uses price, size and, at the fourth place, the
 * yield. `buy_price_2` is entry (2 - 1) * 4 + 0 = 4, which is 9.4.
 */
const book = '9.5,100,0,2.1,9.4,200,0,2.2,'
const bond = { prod_code_all: '260036.T.BONDCFES', hq_type_code: 'BONDCFES.FBR' }

// A field that a quote lacks leaves the row alone, whereas `NO_VALUE` clears it to undefined. With
// a twin, its last `buy_price` of 2.1 steps in once the bond's own book has none; it told no
// `buy_size`, so that is cleared. Lots divide 5000 by 100 to 50, but futures keep 5000. The
// Shenzhen fund turns 123.4 into 1.234.
it.each<[string, string[], object[], object]>([
  [
    'levels of the order book',
    ['buy_price', 'buy_size', 'buy_ytm', 'buy_price_2', 'buy_size_2', 'buy_ytm_2'],
    [{ bid_grp: book }],
    { buy_price: 9.5, buy_size: 100, buy_ytm: 2.1, buy_price_2: 9.4, buy_size_2: 200 },
  ],
  [
    'a level that is gone',
    ['buy_price_2'],
    [{ bid_grp: book }, { bid_grp: '9.5,100,0,2.1' }],
    { buy_price_2: undefined },
  ],
  [
    'a side of the book that is empty',
    ['buy_price', 'buy_size'],
    [{ bid_grp: book }, { bid_grp: '' }],
    { buy_price: undefined, buy_size: undefined },
  ],
  [
    'offers that a twin tells',
    ['buy_price', 'buy_size'],
    [
      { ...bond, bid_grp: book },
      { ...bond, hq_type_code: 'BONDCFES.FBCR', buy_price: 2.1 },
      { ...bond, bid_grp: book },
      { ...bond, bid_grp: '' },
    ],
    { buy_price: 2.1, buy_size: undefined },
  ],
  [
    'an interbank security without a twin, whose book is empty',
    ['buy_price'],
    [
      { ...bond, bid_grp: book },
      { ...bond, bid_grp: '' },
    ],
    { buy_price: undefined },
  ],
  [
    'a value that is gone',
    ['last_px'],
    [{ last_px: 9 }, { last_px: NO_VALUE }],
    { last_px: undefined },
  ],
  [
    'a reference that is gone',
    ['preclose_px'],
    [
      { preclose_px: 9, tick_size: 2 },
      { preclose_px: NO_VALUE, tick_size: NO_VALUE },
    ],
    { preclose_px: undefined, tick_size: undefined },
  ],
  ['a value that is not in the quote', ['last_px'], [{ last_px: 9 }, {}], { last_px: 9 }],
  ['a zero', ['px_change'], [{ px_change: 0.1 }, { px_change: 0 }], { px_change: 0 }],
  [
    'lots',
    ['current_amount'],
    [{ current_amount: 5000, shares_per_hand: 100 }],
    { current_amount: 50 },
  ],
  [
    'contracts',
    ['current_amount'],
    [{ prod_code_all: 'CU2701.XSGE', current_amount: 5000, shares_per_hand: 100 }],
    { current_amount: 5000 },
  ],
  [
    'the strongest member',
    ['rise_grp'],
    [{ rise_grp: '600000,浦发银行,9.9' }],
    { rise_grp: '浦发银行' },
  ],
  [
    'that before the first deal of a day no member is the strongest, and nothing was turned over',
    ['rise_grp', 'speculation_degree'],
    [
      { rise_grp: '600000,浦发银行,9.9', business_amount: 10, amount: 20 },
      { rise_grp: '', business_amount: 0, amount: 20 },
    ],
    { rise_grp: undefined, speculation_degree: undefined },
  ],
  [
    'the value of a Shenzhen fund',
    ['iopv'],
    [{ hq_type_code: 'XSHE.EM.LOF', debt_fund_value: 123.4 }, { hq_type_code: 'XSHE.EM.LOF' }],
    { iopv: 1.234 },
  ],
  [
    'what other cells need, without a column',
    [],
    [{ preclose_px: 9, trade_status: 'SUSP' }],
    { preclose_px: 9, trade_status: 'SUSP', hq_type_code: 'ESA.M' },
  ],
])('writes %s', (_, ids, quotes, expected) => {
  expect(written(ids, ...quotes)).toMatchObject(expected)
})

describe('changes', () => {
  // A mark needs a number before and a different number after, so neither a first price nor a
  // repeated one sets any.
  it.each([
    [[9, 9.1], 1],
    [[9, 8.9], 2],
    [[9, 9], undefined],
    [[9], undefined],
  ])('%j is marked %s', (prices, mark) => {
    const row = written(['last_px'], ...prices.map((last_px) => ({ last_px })))
    expect(row.animateColor.last_px).toBe(mark)
  })

  it('are not marked of money-market rates', () => {
    // The rate does rise from 1 to 2; its type alone keeps the mark away.
    const rate = (last_px: number) => ({ hq_type_code: 'MMCFES.CBR', last_px })
    expect(written(['last_px'], rate(1), rate(2)).animateColor).toEqual({})
  })
})

it('keeps what a twin has told, also where another writer goes on', () => {
  const row = toLiveRow(share)
  // Makes a new writer for each quote. The twin's offers are held by row outside the writers, so
  // the second one still finds 2.1.
  const write = (quote: object) => quoteWriter(fieldsNamed('buy_price'))(row, quoteOf(quote))
  write({ ...bond, hq_type_code: 'BONDCFES.FBCR', buy_price: 2.1 })
  write({ ...bond, bid_grp: '' })
  expect(row.buy_price).toBe(2.1)
})

it('writes the second security of a row beside the first', () => {
  const row = toLiveRow({ ...share, h_prod_code: '00001', last_px: 7 })
  const quote = quoteOf({ hq_type_code: 'XHKG-M.ES', last_px: 70, preclose_px: 69 })
  // The prefix is cut off to find the field in the quote, and kept for the place in the row.
  // `h_prod_code` is asked for but never written, so the row's own code stands against the quote's
  // 600000. `h_preclose_px` arrives without a column, as one of the references that every writer
  // keeps.
  quoteWriter(fieldsNamed('h_last_px', 'h_prod_code'), 'h_')(row, quote)
  expect(row).toMatchObject({
    last_px: 7,
    h_last_px: 70,
    h_preclose_px: 69,
    h_hq_type_code: 'ES',
    h_prod_code: '00001',
  })
})
