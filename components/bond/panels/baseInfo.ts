/*
 * Writes the terms and valuations of an interbank bond as named figures, and decides what to ask
 * for and when to ask again. Each field carries a function that takes its text from the sources,
 * or a dash where the source has nothing. Rights are applied twice: indicatorsFor leaves out the
 * ids that are not permitted, and baseFigures locks their figures.
 */
import { dayText, hourText } from '@/components/quotes/detail/times'
import { groupValue } from '@/components/quotes/shared/businessGroups'
import type { SnapshotRecord } from '@/contract/security'
import { NO_TEXT } from '@/dictionaries/format/fields'
import { formatNumberByPrecision } from '@/dictionaries/format/numbers'
import { Measure } from '../codes'

/** Two valuers sell their figures: 中证 with the data of stocks, 中债 with those of bonds. */
export interface DataRights {
  stockDataPermission: boolean
  debtDataPermission: boolean
}

/** A bond's indicators by their numbers. */
export type IndicatorRow = Readonly<Partial<Record<number, string | number | null>>>

export interface BaseSources {
  row?: IndicatorRow
  liveValuation?: Partial<SnapshotRecord>
  valuation?: Partial<SnapshotRecord>
  precision: number
}

interface BaseField {
  name: string
  text: (sources: BaseSources) => string
  needs?: keyof DataRights
}

/**
 * Several ids share one figure, each with its own dash: a first value of AAA without a second
 * gives AAA/--. A zero is kept, since it is tested as text.
 */
const asReceived =
  (...ids: number[]) =>
  ({ row }: BaseSources) =>
    ids.map((id) => String(row?.[id] ?? '') || NO_TEXT).join('/')

/**
 * Fixed `decimals` win over the bond's precision. A missing or wordy value parses to NaN and
 * becomes a dash without the unit.
 */
const asNumber =
  (id: number, decimals?: number, unit = '') =>
  ({ row, precision }: BaseSources) => {
    const value = parseFloat(String(row?.[id]))
    if (Number.isNaN(value)) return NO_TEXT
    return formatNumberByPrecision(value, decimals ?? precision) + unit
  }

/**
 * Only a missing price gives a dash; zero is written like any other number.
 */
const dated = (price: number | undefined, precision: number, when: string) =>
  price === undefined ? NO_TEXT : `${formatNumberByPrecision(price, precision)}(${when})`

const running = ({ liveValuation: quote, precision }: BaseSources) =>
  dated(groupValue(quote, undefined), precision, hourText(quote?.data_timestamp))

function closing({ valuation, precision }: BaseSources) {
  const day = dayText(groupValue(valuation, Measure.NetPrice, 'market_date')).replace('/', '-')
  return dated(groupValue(valuation, Measure.NetPrice), precision, day)
}

/**
 * An id used here must also be in openIndicators or among the permitted ones of indicatorsFor, or
 * its figure stays a dash.
 */
const fields: readonly BaseField[] = [
  { name: '剩余期限', text: asNumber(40360, 3, 'Y') },
  { name: '发行人', text: asReceived(33031) },
  { name: 'CFETS动态估值', text: running },
  { name: 'CFETS收盘估值', text: closing },
  { name: '上清所估值净价', text: asNumber(33592) },
  { name: '上清所估值收益率', text: asNumber(33578) },
  { name: '中证估值净价', text: asNumber(33570), needs: 'stockDataPermission' },
  { name: '中证估值收益率', text: asNumber(33564), needs: 'stockDataPermission' },
  { name: '中债估值净价', text: asNumber(55992), needs: 'debtDataPermission' },
  { name: '中债估值收益率', text: asNumber(55990), needs: 'debtDataPermission' },
  { name: '票面利率', text: asNumber(32995, 4, '%') },
  { name: '到期日期', text: asReceived(32987) },
  { name: '主体/债券评级', text: asReceived(33630, 33620) },
  { name: '所属行业', text: asReceived(57710) },
]

/** The terms and valuations of an interbank bond. */
export const baseFigures = (sources: BaseSources, rights: DataRights) =>
  fields.map(({ name, text, needs }) =>
    needs && !rights[needs]
      ? { name, text: NO_TEXT, isLocked: true }
      : { name, text: text(sources) },
  )

/** What is locked is not asked for. */
export const indicatorsFor = ({ stockDataPermission, debtDataPermission }: DataRights) => [
  ...openIndicators,
  ...(stockDataPermission ? [33570, 33564] : []),
  ...(debtDataPermission ? [55992, 55990] : []),
]

/**
 * indicatorsFor reads this only when it is called, so it may stand below, as long as nothing calls
 * that function while the module loads.
 */
const openIndicators = [
  40360, 32991, 33031, 33630, 33620, 32995, 32987, 54798, 56096, 33592, 33578, 57710, 33067,
]

/** How many figures stand side by side in an area of some width; the others go below. */
export const upperCountOf = (width: number) => (width < 1000 ? 10 : width < 1200 ? 12 : 14)

/** The hours at which the data browser has news. */
const refreshHours = [7, 8, 9, 12, 18]

export function nextRefresh(now: Date): Date {
  // Strictly later than the current hour: at 9:00 the answer is 12, never the present moment. From
  // 18:00 on nothing is left today, and 24 + 7 = 31 is taken.
  const hour = refreshHours.find((each) => each > now.getHours()) ?? 24 + refreshHours[0]!
  // Date carries an hour of 31 over to 7:00 of the next day, across the ends of months too. The
  // hours are those of the local clock.
  return new Date(now.getFullYear(), now.getMonth(), now.getDate(), hour)
}
