/*
 * Defines how one row of the price distribution becomes table cells. Each cell function gets the
 * row with the scale it is read against, and returns content with an optional class. The bars
 * column splits its work: its cell packs two widths into one string, which its render function
 * takes apart again.
 */
import { chinese } from '@/app_shell/texts/chinese'
import type {
  CellBuilder,
  QuoteTableCell,
  QuoteTableColumn,
} from '@/components/common/table/quoteTable'
import { changeChineseUnit } from '@/dictionaries/format/numbers'
import { priceAgainst } from '../priceTexts'
import type { PriceDistributionRow } from './distribution'

/** What a row is read beside. */
export interface Scale {
  decimals: number
  base: number
  dayVolume: number
  largest: number
}

interface Column extends QuoteTableColumn {
  cell(row: PriceDistributionRow, scale: Scale, index: number): QuoteTableCell
  /** The column is shown also where there is little room. */
  isEssential?: true
}

const captions = chinese.priceDistribution
const percent = (part: number, whole: number) => `${((100 * part) / whole).toFixed(2)}%`
const figure = { textAlign: 'right', width: '64px' } as const

/** Buying grows from the middle to the left, selling to the right. The content holds both widths. */
const bars: CellBuilder = (h, { column }) => {
  // Content such as "60.00% 20.00%" holds the bought width first and the sold one second; the
  // order must match the cell of the bars column.
  const [bought, sold] = String(column).split(' ')
  const half = (side: string, width?: string) =>
    h('span', h('i', { class: side, style: { width } }))
  return h('div', { class: 'sides' }, [half('increase', bought), half('decrease', sold)])
}

export const columns: readonly Column[] = [
  {
    id: 'index',
    name: captions.index,
    commonStyle: { flex: 'none', width: '56px' },
    cell: (_row, _scale, index) => ({ content: index + 1 }),
  },
  {
    id: 'price',
    name: captions.price,
    commonStyle: figure,
    isEssential: true,
    cell({ price }, { base, decimals }) {
      const { text, color } = priceAgainst(price, base, decimals)
      return { content: text, class: color }
    },
  },
  {
    id: 'volume',
    name: captions.bussinessAmount,
    commonStyle: figure,
    isEssential: true,
    cell: ({ volume }) => ({ content: changeChineseUnit(volume), class: 'number' }),
  },
  {
    id: 'ratio',
    name: captions.ratio,
    commonStyle: figure,
    isEssential: true,
    // The day's volume also counts trades that made no row, so this column may add up to less than
    // 100%.
    cell: ({ volume }, { dayVolume }) => ({ content: percent(volume, dayVolume) }),
  },
  {
    id: 'bought',
    name: captions.buy,
    commonStyle: figure,
    cell: ({ bought }) => ({ content: changeChineseUnit(bought), class: 'increase' }),
  },
  {
    id: 'bars',
    name: '',
    commonStyle: { flexGrow: 8, width: '64px' },
    isEssential: true,
    render: bars,
    // Both sides are measured against the largest row, which keeps the rows comparable. With 8
    // lots, 6 of them bought, and a largest row of 10, the widths are 60.00% and 20.00%.
    cell: ({ volume, bought }, { largest }) => ({
      content: `${percent(bought, largest)} ${percent(volume - bought, largest)}`,
    }),
  },
  {
    id: 'sold',
    name: captions.sell,
    commonStyle: { ...figure, textAlign: 'left' },
    cell: ({ volume, bought }) => ({
      content: changeChineseUnit(volume - bought),
      class: 'decrease',
    }),
  },
  {
    id: 'biddingRate',
    name: captions.BiddingRate,
    commonStyle: figure,
    // Distribution.add makes a row only for a volume above 0, so the volume can divide here.
    cell: ({ volume, bought }) => ({ content: percent(bought, volume) }),
  },
]
