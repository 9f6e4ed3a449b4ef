import { NO_VALUE, type FieldValue, type SnapshotRecord } from '@/contract/security'
import { isFigure, percentOf } from '../market/values'

/** A quote, or one of its business groups. */
type Prices = Partial<SnapshotRecord>

/** A column of the boards of bonds and of their forwards. */
export interface BondBoardColumn {
  /** A field of a quote, an indicator's number, or a name for what `field` or `derive` give. */
  id: string
  name: string
  width: number
  align?: 'left' | 'center'
  /** Whether pushes fill the column; otherwise the row does. */
  fromSnapshot?: boolean
  /** The ending of the record that has it, where that is not the row's own. */
  record?: '.Q' | '.S'
  /** The business group that has the figure. */
  type?: number
  field?: string
  derive?: (prices: Prices) => FieldValue | undefined
  /** What the figure rises and falls against: a field of its group, or 0 for its sign. */
  baseValue?: string | 0
  /** Whether the base value is read from the deals of the whole market. */
  isBasedOnMarket?: boolean
  /** A figure without decimals has those of its quote. "amount" counts in 万 and 亿. */
  format?: 'text' | 'amount' | 'date' | 'minute'
  decimals?: number
  unit?: string
  needs?: 'debtDataPermission' | 'stockDataPermission'
  canSort?: boolean
  /** The group and the field by which the server sorts. */
  businessIndex?: number
  sortField?: string
}

type More = Partial<BondBoardColumn>

const [YIELDS, NET_PRICES] = [1, 2]
const PREVIOUS = 'business_final_px'

const fixed = (id: string, name: string, width: number, more?: More): BondBoardColumn => ({
  id,
  name,
  width,
  ...more,
})

const live = (id: string, name: string, width: number, more?: More) =>
  fixed(id, name, width, { fromSnapshot: true, ...more })

const price = (id: string, name: string, type?: number, more?: More) =>
  live(id, name, 80, { type, baseValue: PREVIOUS, decimals: 4, ...more })

/** The server sorts by what the column shows. */
const sorted = (column: BondBoardColumn): BondBoardColumn => ({
  ...column,
  canSort: true,
  businessIndex: column.type,
  sortField: column.field,
})

const text = { format: 'text', align: 'left' } as const
const middle = { align: 'center' } as const

const divided = (field: string, divisor: number): More => ({
  field,
  derive: ({ [field]: value }) => (isFigure(value) ? value / divisor : undefined),
})

/** Amounts come in hundredths. */
const amount = (field: string): More => ({ ...divided(field, 100), format: 'amount' })

const ofBoth =
  (compute: (last: number, previous: number) => number) =>
  ({ last_px, business_final_px }: Prices) =>
    isFigure(last_px) && isFigure(business_final_px)
      ? compute(last_px, business_final_px)
      : undefined

const rateOf = (last: number, previous: number) => percentOf(last - previous, previous)

const changeRate = (type?: number, compute = rateOf) =>
  live('px_change_rate', '涨幅%', 80, {
    type,
    derive: ofBoth(compute),
    decimals: 2,
    baseValue: 0,
  })

const rowNumber = fixed('index', '', 48, middle)
const time = (id: string) => live(id, '时间', 58, { field: 'data_timestamp', format: 'minute' })
const date = live('date', '日期', 88, { field: 'market_date', format: 'date' })

interface Market {
  nameField: string
  /** The field by which the server sorts in place of the code. */
  codeField?: string
  decimals: number
}

/** What every board has before and behind its quotes. */
const board = (quotes: BondBoardColumn[], { nameField, codeField, decimals }: Market) => [
  rowNumber,
  fixed('prod_code', '代码', 88, { ...text, canSort: true, sortField: codeField }),
  live(nameField, '名称', 156, {
    ...text,
    derive: (quote) => (quote[nameField] as string) || quote.prod_name,
  }),
  fixed('40360', '剩余期限', 72, { decimals: 3, unit: 'Y' }),
  ...quotes,
  fixed('55990', '中债估值', 84, { decimals: 4, needs: 'debtDataPermission' }),
  fixed('56490', '中证隐含评级', 108, { ...middle, needs: 'stockDataPermission' }),
  fixed('33630', '主体评级', 68, middle),
  fixed('33620', '债券评级', 68, middle),
  fixed('32995', '票面利率', 68, { decimals: 4 }),
  fixed('33011', '当期利率', 68, { decimals: 4 }),
  fixed('56096', '发行价格', 78, { decimals }),
  fixed('57328', '债券类型', 84, text),
]

const interbank = (quotes: BondBoardColumn[]) =>
  board([...quotes, sorted(time('DataTime'))], {
    nameField: 'data_name',
    codeField: 'data_description',
    decimals: 4,
  })

/** From the outside inwards, so that the two yields meet in the middle. */
function side(id: 'buy' | 'sell', name: string, prices: number, yields: number, isNamed: boolean) {
  const last = { field: 'last_px' }
  const dealer = { ...text, type: prices, field: 'contributor name' }
  return [
    ...(isNamed ? [live(`${id}_contributor`, `${name}方机构`, 84, dealer)] : []),
    ...[
      live(`static_${id}_size`, `${name}量`, 76, { type: prices, ...amount('volume_piece') }),
      price(`static_${id}_price`, `${name}净价`, prices, last),
      price(`last_px_${id}_yield`, `${name}收益率`, yields, last),
    ].map(sorted),
  ]
}

const quoteKind = (isNamed: boolean) =>
  interbank([...side('buy', '买', 2, 6, isNamed), ...side('sell', '卖', 3, 7, isNamed).reverse()])

const takenSides: Partial<Record<number, string>> = { 1: '买被点', 4: '卖被点' }

const takenSide = ({ bs_type = NO_VALUE }: Prices) =>
  bs_type === NO_VALUE ? undefined : (takenSides[bs_type as number] ?? '')

function dealKind(isBasedOnMarket: boolean, ...more: BondBoardColumn[]) {
  const last = { field: 'last_px', isBasedOnMarket }
  return interbank([
    ...[
      price('last_px_yield', '收益率', YIELDS, last),
      live('px_change', '涨跌BP', 80, { type: YIELDS, decimals: 2, baseValue: 0 }),
      price('last_px', '净价', NET_PRICES, last),
      ...more,
      price('wavg_px', '加权收益率', YIELDS, { width: 92 }),
      live('last_business_balance', '最新成交额', 92, {
        type: YIELDS,
        ...amount('last_business_balance'),
      }),
    ].map(sorted),
    live('bs_type', '方向', 60, { ...middle, type: YIELDS, derive: takenSide }),
    sorted(live('business_amount', '成交量', 84, { type: NET_PRICES, format: 'amount' })),
  ])
}

/** A side's text begins with the price and the size of its best level. */
function best(field: 'bid_grp' | 'offer_grp', index: 0 | 1) {
  return ({ [field]: levels, shares_per_hand }: Prices) => {
    const value = Number(String(levels).split(',', 2)[index])
    return value / (index ? Number(shares_per_hand) || 1 : 1) || undefined
  }
}

const againstClose = { baseValue: 'preclose_px' }
const forwardPrices = { open_px: '开盘', high_px: '最高', low_px: '最低' }
const outrightPrices = { ...forwardPrices, wavg_px: '加权', [PREVIOUS]: '前收盘' }

const ofQuotes = (type: number) => ({ record: '.Q', type }) as const
const bestPrice = (id: string, name: string, type: number) =>
  live(id, name, 80, { ...ofQuotes(type), field: 'last_px', decimals: 4 })
const bestAmount = (id: string, name: string, type: number) =>
  live(id, name, 84, { ...ofQuotes(type), ...divided('volume_piece', 1e9), format: 'text' })

/** By kind of business, and for the exchanges and the two lists of forwards. */
export const bondBoardColumnTable = {
  'BONDCFES.BCLR': quoteKind(false),
  'BONDCFES.FBCR': quoteKind(true),
  'BONDCFES.FBR': dealKind(false),
  'BONDCFES.FBSCR': dealKind(true),
  'BONDCFES.BCOQ': dealKind(
    false,
    changeRate(NET_PRICES, (last, previous) => previous && rateOf(last, previous)),
  ),
  'BONDCFES.FBCLR': dealKind(true),

  exchangeBond: board(
    [
      live('last_px', '最新', 72, againstClose),
      live('px_change', '涨跌', 64, { baseValue: 0 }),
      live('px_change_rate', '涨幅%', 80, { decimals: 2, baseValue: 0 }),
      live('buy_size', '买量', 60, { derive: best('bid_grp', 1), decimals: 0 }),
      live('px_buy_one', '买一价', 72, { derive: best('bid_grp', 0), ...againstClose }),
      live('px_sell_one', '卖一价', 72, { derive: best('offer_grp', 0), ...againstClose }),
      live('sell_size', '卖量', 60, { derive: best('offer_grp', 1), decimals: 0 }),
      live('business_balance', '成交额', 84, { format: 'amount' }),
      live('last_px_ytm', '收益率', 68, { decimals: 4 }),
    ],
    { nameField: 'prod_name', decimals: 3 },
  ),

  standardBondForward: [
    fixed('display_prod_code', '合约代码', 116, text),
    price('last_px', '最新价'),
    live('px_change', '涨跌', 72, {
      derive: ofBoth((last, previous) => last - previous),
      decimals: 4,
      baseValue: 0,
    }),
    changeRate(),
    bestAmount('buyAmount', '买量(千万)', 2),
    bestPrice('buyPrice', '买价', 2),
    bestPrice('sellPrice', '卖价', 3),
    bestAmount('sellAmount', '卖量(千万)', 3),
    ...Object.entries(forwardPrices).map(([id, name]) => price(id, `${name}价`)),
    live('settlement', '结算价', 80, { record: '.S', field: 'last_px', decimals: 4 }),
    time('time'),
    date,
  ],

  bondForward: [
    rowNumber,
    live('contract_type', '期限品种', 72, text),
    live('data_description', '债券代码', 76, text),
    live('data_name', '债券名称', 112, text),
    price('last_px', '最新净价', NET_PRICES),
    changeRate(NET_PRICES),
    price('last_px_yield', '最新收益率', YIELDS, { field: 'last_px' }),
    ...Object.entries(outrightPrices).map(([id, name]) => price(id, `${name}净价`, NET_PRICES)),
    ...Object.entries(outrightPrices).map(([field, name]) =>
      price(`${field}_yield`, `${name}收益率`, YIELDS, { field, width: name.length * 12 + 56 }),
    ),
    time('time'),
    date,
    live('business_last_closedate', '上交易日期', 88, { type: NET_PRICES, format: 'date' }),
  ],
} satisfies Record<string, BondBoardColumn[]>
