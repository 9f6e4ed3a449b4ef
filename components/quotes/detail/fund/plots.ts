import { barOption, pieOption, type Slice } from '@/components/common/plot/barsAndPies'
import { formatNumberByPrecision } from '@/dictionaries/format/numbers'
import { type Figures, quarterOf } from '../figures/lines'

const TEXT_COLOR = '--quote-fund-tab-title-text-color'
const SLICE_COLORS = 6

/** In 亿 yuan. */
export const scaleText = (scale: number) => formatNumberByPrecision(scale, scale >= 1000 ? 0 : 1)

export const scaleBars = (scales: readonly [label: string, scale?: number][]) =>
  barOption(
    scales.map(([label, scale]) => ({
      label,
      value: scale === undefined ? undefined : scaleText(scale),
      color: '--quote-fund-tab-panel-bar-color',
      textColor: TEXT_COLOR,
    })),
    20,
    TEXT_COLOR,
  )

/** Rows in the order of a date; 1 is the oldest first. Those of one date keep theirs. */
export const byDate = (rows: readonly Figures[], field: string, direction: 1 | -1) =>
  rows.toSorted((a, b) => (Date.parse(`${a[field]}`) - Date.parse(`${b[field]}`) || 0) * direction)

/** The scale at the end of each quarter, in a unit of which so many make one 亿. */
export const quarterlyScales = (rows: readonly Figures[] = [], perYi = 1) =>
  byDate(rows, 'quarterlydate', 1).map(({ quarterlydate, quarterlyscale }): [string, number] => [
    quarterOf(quarterlydate).slice(2),
    Number(quarterlyscale ?? 0) / perYi,
  ])

/** Parts without a value get no slice. */
export const partsPie = (parts: readonly Omit<Slice, 'color'>[]) =>
  pieOption(
    parts
      .filter(({ value }) => value)
      .map((part, index) => ({ ...part, color: `--line-color-${(index % SLICE_COLORS) + 1}` })),
    58,
  )
