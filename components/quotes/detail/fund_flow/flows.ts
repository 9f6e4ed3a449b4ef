import { type PlotBar, signedBar, type Slice } from '@/components/common/plot/barsAndPies'
import { colorOfSign } from '@/dictionaries/format/fields'
import { formatNumberByPrecision } from '@/dictionaries/format/numbers'
import { isFigure } from '@/dictionaries/market/values'
import { formatNumberTime } from '@/dictionaries/time/dates'
import { type Cell, headingOf, type Line, noCell } from '../figures/lines'

const sizes = { super_grp: '超大', large_grp: '大单', medium_grp: '中单', little_grp: '小单' }
type Size = keyof typeof sizes
const allSizes = Object.keys(sizes) as Size[]

const mainForce: Size[] = ['super_grp', 'large_grp']
const periods = [5, 10, 20] as const
const DAYS = 5

/** Yuan that came in and went out, by the size of the orders. A day of the past has a date, a push the periods. */
export type Flow = Partial<
  Record<Size, { turnover_in: number; turnover_out: number }> &
    Record<
      `ext_data${(typeof periods)[number]}_grp`,
      { main_net_in: number; main_net_in_rate: number }
    > & { date: number }
>

const WAN = 10_000

/** In units of 10,000 yuan; less than one of them with decimals. */
export const inWan = (yuan: number) =>
  Math.abs(yuan) >= WAN || !yuan
    ? String(Math.floor(yuan / WAN))
    : formatNumberByPrecision(yuan / WAN, 2)

function totalsOf(flow: Flow, of: readonly Size[]) {
  const sum = (side: 'turnover_in' | 'turnover_out') =>
    of.reduce((all, size) => all + (flow[size]?.[side] ?? 0), 0)
  const [inflow, outflow] = [sum('turnover_in'), sum('turnover_out')]
  return { inflow, outflow, net: inflow - outflow }
}

const signedAmount = (yuan: number): Cell => ({ text: inWan(yuan), color: colorOfSign(yuan) })

/** Net, in and out. */
function cellsOf(flow: Flow | undefined, of: readonly Size[]): Cell[] {
  if (!flow) return [noCell, noCell, noCell]
  const { net, inflow, outflow } = totalsOf(flow, of)
  return [
    signedAmount(net),
    { text: inWan(inflow), color: 'increase' },
    { text: inWan(outflow), color: 'decrease' },
  ]
}

export function mainFigures(flow?: Flow) {
  const cells = cellsOf(flow, mainForce)
  return ['主力净流入', '主力流入', '主力流出'].map((name, index) => ({ name, ...cells[index]! }))
}

export const sizeLines = (flow?: Flow): Line[] => [
  headingOf('(万元)', '净流入', '流入', '流出'),
  ...allSizes.map((size) => ({ name: sizes[size], cells: cellsOf(flow, [size]) })),
]

export const periodLines = (flow?: Flow): Line[] => [
  headingOf('天数', '主力净流入(万元)', '占比(%)'),
  ...periods.map((days) => {
    const sums = flow?.[`ext_data${days}_grp`]
    if (!sums) return { name: String(days), cells: [noCell, noCell] }
    const rate = sums.main_net_in_rate
    const share = { text: formatNumberByPrecision(rate, 2), color: colorOfSign(rate) }
    return { name: String(days), cells: [signedAmount(sums.main_net_in), share] }
  }),
]

/** What came in is one half and what went out the other; the small orders meet, and are the palest. */
export function slicesOf(flow?: Flow): Slice[] {
  if (!flow) return []
  const half = (side: 'inflow' | 'outflow', color: string) =>
    allSizes.map((size, index): Slice => ({
      name: sizes[size],
      value: totalsOf(flow, [size])[side],
      color,
      opacity: 1 - index * 0.2,
      label: (percent) => `${sizes[size]}:${percent.toFixed(2)}%`,
    }))
  return [
    ...half('inflow', '--common-stock-up-color'),
    ...half('outflow', '--common-stock-down-color').toReversed(),
  ]
}

/** The last five days. Today's push stands for the day of its date, whether or not the history has that day yet. */
export function dayBars(history: readonly Flow[], today?: Flow): PlotBar[] {
  const known = history.filter(({ date }) => isFigure(date) && !(today?.date && date >= today.date))
  const days = today?.date ? [...known, today] : known
  const bars = days.slice(-DAYS).map((day) => {
    const label = formatNumberTime(day.date!, 'yyyy-MM-dd')!.slice(5)
    // A day that came without its amounts leaves a gap: nobody knows that nothing flowed.
    const isTold = mainForce.some((size) => isFigure(day[size]?.turnover_in))
    return signedBar(label, isTold ? inWan(totalsOf(day, mainForce).net) : undefined)
  })
  return [...Array.from({ length: DAYS - bars.length }, () => signedBar('')), ...bars]
}
