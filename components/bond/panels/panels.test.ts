/*
 * Checks the texts and colours that the panels of a bond show, from raw records to written figures
 * and rows. Most cases pass sparse records through withGroups, call one of the figure functions
 * and flatten the result with byName, so that a table of cases need only name the figures it is
 * about. The last group does the same for the rows of the order tables, joined to one line of text
 * each.
 */
import { describe, expect, it } from 'vitest'
import { NO_VALUE } from '@/contract/security'
import { quotePanelFields } from '@/dictionaries/fields/panelFields'
import { baseFigures, type BaseSources, indicatorsFor, nextRefresh, upperCountOf } from './baseInfo'
import { bondFigures, exchangeFigures, forwardSides } from './figures'
import { bookRows, type UnmatchedOrder, unmatchedRows } from './orders'

/**
 * Groups are read by their number, so they are laid into an array at that index: { 2: x } gives an
 * array of length 3 whose first two places are holes.
 */
const withGroups = (groups: Record<number, object>, own: object = {}) => ({
  ...own,
  business_data_grp: Object.assign([], groups),
})

/**
 * A colour is appended to the text, as in '2.5000 increase', so a case without one also proves
 * that the figure has no colour.
 */
const byName = (figures: { name: string; text: string; color?: string }[]) =>
  Object.fromEntries(
    figures.map(({ name, text, color }) => [name, color ? `${text} ${color}` : text]),
  )

describe('terms and valuations', () => {
  const allRights = { stockDataPermission: true, debtDataPermission: true }

  // Times are HHMMSSmmm and dates YYYYMMDD, of which only 09:30 or 03-15 is shown. The last case
  // separates zero from nothing: a term of 0 is written 0.000Y, while null, '' and an absent field
  // give '--'.
  it.each<[Partial<BaseSources>, object]>([
    [{}, { CFETS动态估值: '--', CFETS收盘估值: '--', 剩余期限: '--', '主体/债券评级': '--/--' }],
    [{ liveValuation: { last_px: NO_VALUE, data_timestamp: 1 } }, { CFETS动态估值: '--' }],
    [
      { liveValuation: { last_px: 101.2345, data_timestamp: 93_015_000 } },
      { CFETS动态估值: '101.2345(09:30)' },
    ],
    [
      { liveValuation: { last_px: 99.5, data_timestamp: 140_503_120 }, precision: 2 },
      { CFETS动态估值: '99.50(14:05)' },
    ],
    [
      { valuation: withGroups({ 2: { last_px: 100.1, market_date: 20240315 } }) },
      { CFETS收盘估值: '100.1000(03-15)' },
    ],
    [
      { row: { 33630: 'AAA', 40360: 0, 32995: '2.1', 33592: null, 33578: '', 55990: 1.23456 } },
      {
        '主体/债券评级': 'AAA/--',
        剩余期限: '0.000Y',
        票面利率: '2.1000%',
        上清所估值净价: '--',
        上清所估值收益率: '--',
        中债估值收益率: '1.2346',
      },
    ],
  ])('writes %j', (sources, texts) => {
    // The precision of 4 stands before the spread so that a case can replace it. toMatchObject
    // ignores the figures a case doesn't name.
    expect(byName(baseFigures({ precision: 4, ...sources }, allRights))).toMatchObject(texts)
  })

  it('neither asks for nor shows what is locked', () => {
    const rights = { ...allRights, stockDataPermission: false }
    expect(indicatorsFor(rights).slice(-3)).toEqual([33067, 55992, 55990])
    // The row holds a value for 33570 although the right is missing; what is locked must show '--'
    // even so.
    const figures = baseFigures({ precision: 4, row: { 33570: 100 } }, rights)
    expect(byName(figures.filter((figure) => figure.isLocked))).toEqual({
      中证估值净价: '--',
      中证估值收益率: '--',
    })
  })

  it('moves figures below as the area narrows', () => {
    // Each bound belongs to the wider layout: 1000 already gives 12 figures and 1200 gives 14.
    expect([999, 1000, 1199, 1200].map(upperCountOf)).toEqual([10, 12, 12, 14])
  })

  // An hour of refresh that has just struck counts as past: 18:00:00 leads to 07:00 of the next
  // day, here across the new year. Were it to return the same moment, the timer in useBaseData
  // would have a delay of 0 and fire again at once.
  it.each([
    ['2026-12-31T06:59:00', '2026-12-31T07:00'],
    ['2026-12-31T12:00:01', '2026-12-31T18:00'],
    ['2026-12-31T18:00:00', '2027-01-01T07:00'],
    ['2026-12-31T23:30:00', '2027-01-01T07:00'],
  ])('at %s the next refresh is at %s', (now, next) => {
    expect(nextRefresh(new Date(now))).toEqual(new Date(next))
  })
})

describe('the figures of an interbank bond', () => {
  const fields = quotePanelFields({ finance_mic: 'BONDCFES', hq_type_code: 'FBR' })
  // Group 1 of the deals holds yields, and group 2, used further down, net prices.
  const yields = (last_px: number, business_final_px: number) => ({
    deals: withGroups({ 1: { last_px, business_final_px } }),
  })

  // A change is counted in hundredths of a percent: 2.5 less 2.45 is 5BP, and 2.4512 less 2.45 is
  // 0.12BP. Without a previous value there is neither a change nor a colour. Amounts are written
  // as a hundredth of what is given, so 3e8 reads 300.0万 and 5000 reads 50.0000. In the last case
  // the quotes leave 最新 empty, and a best bid without a price still shows its amount and its
  // contributor.
  it.each([
    [{}, { 最新: '--', 涨跌BP: '--', 最优买: '--', 成交量: '--', 久期: '--' }],
    [yields(2.5, 2.45), { 最新: '2.5000 increase', 涨跌BP: '5BP increase', 最优卖: '--' }],
    [yields(2.4512, 2.45), { 涨跌BP: '0.12BP increase' }],
    [yields(2.44, 2.45), { 最新: '2.4400 decrease', 涨跌BP: '-1BP decrease' }],
    [yields(2.5, NO_VALUE), { 最新: '2.5000', 涨跌BP: '--' }],
    [yields(NO_VALUE, 2.45), { 最新: '--', 涨跌BP: '--' }],
    [
      {
        deals: withGroups({
          1: { business_amount: 3e8, open_px: 2.4 },
          2: { last_px: 101, business_final_px: 100, open_px: 100.5 },
        }),
      },
      { 净价: '101.0000', 成交量: '300.0万', 开盘净价: '100.5000', 开盘YTM: '2.4000' },
    ],
    [
      {
        quotes: withGroups({
          2: { last_px: 99 },
          6: { last_px: NO_VALUE, volume_piece: 1e9, 'contributor name': '甲' },
          7: { last_px: 2.3, volume_piece: 5000 },
        }),
      },
      { 最新: '--', 最优买: '-- 1000万 甲', 最优卖: '2.3000 50.0000' },
    ],
  ])('of %j', (records, texts) => {
    expect(byName(bondFigures(fields, records, 4))).toMatchObject(texts)
  })
})

describe('the best quotes of a forward', () => {
  // Group 3 is expected ahead of group 2 in the result. Amounts are divided by 10,000 here: 5000
  // reads 0.5000, and 123456789 reads 1.23万.
  const groups = {
    2: { last_px: 100.5, volume_piece: 5000 },
    3: { last_px: 99.5, volume_piece: 123_456_789 },
  }

  // Prices are coloured by comparison with the previous one, 100, and stay plain when that is
  // NO_VALUE. A timestamp of 0 empties both sides, though the groups still hold their numbers.
  it.each([
    [100, 93_000_000, ['99.5000 decrease', '1.23万 number', '100.5000 increase', '0.5000 number']],
    [NO_VALUE, 93_000_000, ['99.5000', '1.23万', '100.5000', '0.5000']],
    [100, 0, ['--', '--', '--', '--']],
  ])('against %d, at %d', (business_final_px, data_timestamp, texts) => {
    const quotes = withGroups(groups, { data_timestamp })
    const cells = forwardSides({ deals: { business_final_px }, quotes }).flatMap(
      ({ price, amount }) => [price, amount],
    )
    expect(cells.map(({ text, color = '' }) => `${text} ${color}`.trim())).toEqual(texts)
  })
})

describe('a bond on an exchange', () => {
  const quote = {
    hq_type_code: 'XSHG.D.CPF',
    trade_status: 'TRADE',
    last_px: 99.5,
    preclose_px: 100,
    px_change_rate: -0.5,
    business_balance: 123_456_789,
    convexity: 12.34567,
  }
  const textsOf = (rows: { content?: unknown }[][]) =>
    rows.map((row) => row.map(({ content }) => content).join(' '))

  it('has its figures, and none while it is suspended', () => {
    // The 3 decimals apply to prices and to the convexity, 12.34567 becoming 12.346, but the
    // percentage keeps two.
    expect(byName(exchangeFigures(quote, 3))).toMatchObject({
      最新: '99.500 decrease',
      涨幅: '-0.50% decrease',
      成交额: '1.23亿 number',
      昨收: '100.000',
      凸性: '12.346',
    })
    // A previous close of 0 stands for none and isn't written as 0.000.
    expect(byName(exchangeFigures({ ...quote, preclose_px: 0 }, 3)).昨收).toBe('--')
    const suspended = byName(exchangeFigures({ ...quote, trade_status: 'STOPT' }, 3))
    // The set shrinks to one member only if every figure is '--', whatever their names.
    expect(new Set(Object.values(suspended))).toEqual(new Set(['--']))
  })

  it.each([
    ['TRADE', '09:30:05'],
    ['START', '--'],
  ])('has a row a level of its book, in the status %s', (trade_status, time) => {
    // A level takes four values, of which the first is its price and the second its volume. The
    // second bid has a volume without a price and the third a price without a volume, and both
    // keep their rows. 1234.4 must come out as 12.34, and as amountCell merely divides, readBook
    // has to hand on 1234.
    const book = {
      trade_status,
      data_timestamp: 93_005_120,
      bid_grp: '99.5,1234.4,0,2,0,500,0,0,99.3,0,0,2,',
      offer_grp: '99.6,300,0,2,',
    }
    expect(textsOf(bookRows(book, 3))).toEqual([
      `1档 12.34 99.500 99.600 3 ${time}`,
      `2档 5 -- -- -- ${time}`,
      `3档 -- 99.300 -- -- ${time}`,
    ])
  })

  it('shows the latest unmatched order of either side, for three ways of trading', () => {
    const order = (type: number | string, side: number, time: number, name = '') =>
      ({
        bond_trade_type: type,
        business_direction: side,
        business_time: time,
        investor_name: name,
        business_amount: 5000,
        hq_px: 100,
      }) satisfies UnmatchedOrder
    // Type 1 isn't among the three ways and drops out although its order is the latest; type 6
    // comes as a string. Of the two buyers of type 3 the later, 乙, wins from behind 甲 in the list.
    // The seller of 10:10:00 has no name, and the row still shows the buyer's 10:00:00.
    const orders = [
      order('6', 0, 93_005_120, '丁'),
      order(1, 1, 110_000_000, '戊'),
      order(3, 1, 95_900_000, '甲'),
      order(3, 1, 100_000_000, '乙'),
      order(3, 0, 101_000_000),
    ]
    expect(textsOf(unmatchedRows(orders, 2))).toEqual([
      '点击成交 乙 50 100.00 100.00 50 -- 10:00:00',
      '意向申报 -- -- -- 100.00 50 丁 09:30:05',
    ])
  })
})
