/*
 * Defines the two bond tables under a benchmark, each as a set of columns and a query that turns
 * server records into rows. A sample row takes the key of the bond's deals, and its bid and offer
 * columns point to the quotes of the same bond. Rows of new issues have no security behind them,
 * so their cells are read from the record alone. In both tables the rating cell is put together
 * when the rows are loaded, since it needs the user's selection.
 */
import { bondKeyOf, bondNumberOf, Measure, quoteTypes } from '@/components/bond/codes'
import type { LiveColumn } from '@/components/quotes/live_table/columns'
import type { ListedSecurity } from '@/components/quotes/shared/listedSecurity'
import { NO_TEXT } from '@/dictionaries/format/fields'
import { changeChineseUnit } from '@/dictionaries/format/numbers'
import { dealsOf, figureOf, type BenchmarkSelection } from './benchmarks'
import { askBenchmarks, debtOf, fieldsOf, isCredit } from './queries'

type Column = LiveColumn<ListedSecurity>

/** A table of the bonds that belong to a benchmark. */
export interface BondTable {
  name: string
  /**
   * The flag decides on the rating column, so it has to agree with the selection that is passed to
   * ask.
   */
  columnsOf: (isCredit: boolean) => readonly Column[]
  ask: (selection: BenchmarkSelection) => Promise<ListedSecurity[]>
}

/**
 * Joins the picked rating and the bond's own, as in AA+/AAA. A missing or empty debt rating
 * becomes the text for no value, AA+/--.
 */
const ratingsOf = ({ subjectRating }: BenchmarkSelection, record: Record<string, unknown>) =>
  `${subjectRating}/${String(record.debtrating || NO_TEXT)}`

const ratingColumn: Column = { id: 'debtrating', name: '主/债评级', width: 100 }

const [BID, OFFER] = quoteTypes[Measure.Yield]
/**
 * The row's key names the bond's deals, so columns for bids and offers need this one for its
 * quotes.
 */
const code = (row: ListedSecurity) => bondKeyOf(row, 'quotes')
const size = {
  code,
  field: 'volume_piece',
  // A volume of 3e9 becomes 3e7 here and is written as 3000万.
  format: (value) => String(changeChineseUnit(Number(value) / 100)),
} satisfies Partial<Column>
const named = { align: 'left', isFrozen: true } as const

const sampleColumns: Column[] = [
  { ...named, id: 'remainingterm', name: '剩余期限', width: 95 },
  { ...named, id: 'couponcode', name: '代码', width: 100 },
  {
    ...named,
    id: 'data_name',
    name: '名称',
    width: 200,
    // Empty names fall through as well as missing ones: first the quote's two names, then the
    // record's.
    value: ({ row, quote }) =>
      (quote?.data_name || quote?.prod_name || row.data_name || undefined) as string | undefined,
  },
  { id: 'last_px', name: '成交价', group: Measure.Yield },
  { id: 'buy_volume_piece', name: '买量', group: BID, ...size },
  { id: 'buy_last_px', name: '买入', code, group: BID, field: 'last_px', color: 'increase' },
  { id: 'sell_last_px', name: '卖出', code, group: OFFER, field: 'last_px', color: 'decrease' },
  { id: 'sell_volume_piece', name: '卖量', group: OFFER, ...size },
]

export const BondsBenchmarkSampleTable: BondTable = {
  name: '样本券',
  columnsOf: (isCredit) => (isCredit ? [...sampleColumns, ratingColumn] : sampleColumns),
  async ask(selection) {
    const records = await askBenchmarks(`${debtOf(selection)}OfCoupon`, fieldsOf(selection))
    return records.flatMap((record) => {
      // A record whose code is missing or does not end in .IB cannot be quoted and gives no row.
      const deals = dealsOf(record.couponcode)
      if (!deals) return []
      const debtrating = isCredit(selection) && ratingsOf(selection, record)
      // The order matters: the key fields of the deals must win over the record's, and the last
      // two replace the raw code and rating. The code 2480001.IB is shown as 2480001.
      return { ...record, ...deals, couponcode: bondNumberOf(deals), debtrating }
    })
  },
}

/** New issues are not quoted. */
const told = (column: Column): Column => ({
  // The column is spread last, so a code or value of its own would replace these two.
  code: () => undefined,
  // A column with decimals needs a number to format. The others are shown as text, where 0 stays
  // "0" and an empty or missing value counts as none.
  value: ({ row }) =>
    column.decimals ? figureOf(row[column.id]) : String(row[column.id] ?? '') || undefined,
  ...column,
})

const newColumns = [
  told({ ...named, id: 'begindate', name: '起始日', width: 95 }),
  told({ ...named, id: 'secuabbr', name: '名称', width: 200 }),
  told({ id: 'scale', name: '规模(亿元)' }),
  told({ id: 'term', name: '期限(年)', decimals: 3 }),
  told(ratingColumn),
  told({ id: 'couponrate', name: '票面利率%', decimals: 4 }),
  told({ id: 'leadunderwriter', name: '主承销商', width: 120 }),
]

export const BondsBenchmarkNewTable: BondTable = {
  name: '新发债券',
  columnsOf: () => newColumns,
  async ask(selection) {
    const records = await askBenchmarks('NewCreditBond', fieldsOf(selection))
    // New bonds have no code yet, so their index tells them apart.
    return records.map((record, index) => ({
      ...record,
      prod_code: String(index),
      finance_mic: '',
      hq_type_code: '',
      debtrating: ratingsOf(selection, record),
    }))
  },
}
