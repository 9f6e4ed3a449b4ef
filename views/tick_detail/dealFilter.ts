import type { PairedTick } from '@/components/quotes/detail/tape/history'
import { inUsualWidth } from '@/dictionaries/format/typed'
import { lotsOf, type Reading } from './dealKinds'

/** The fields of the dialog. An empty one is no bound. */
export const noBounds = {
  tradeFloor: '',
  tradeUpper: '',
  priceFloor: '',
  priceUpper: '',
  timeFloor: '',
  timeUpper: '',
}
export type FilterFields = typeof noBounds

export type DealTest = (tick: PairedTick, reading: Reading) => boolean

/** "9:30", "09:30" and "09:30:00" → 93000, also with the colons of a Chinese keyboard; NaN for what is no time. */
function readTime(text: string) {
  const clock = /^([01]?\d|2[0-3]):([0-5]\d)(?::([0-5]\d))?$/
  const [, hours, minutes, seconds = ''] = clock.exec(inUsualWidth(text).trim()) ?? []
  return Number(`${hours}${minutes}${seconds.padEnd(2, '0')}`)
}

function rangeOf(floor: string, upper: string, read: (text: string) => number = Number) {
  return { least: floor ? read(floor) : -Infinity, most: upper ? read(upper) : Infinity }
}
type Range = ReturnType<typeof rangeOf>

const rangesOf = (fields: FilterFields) => ({
  lots: rangeOf(fields.tradeFloor, fields.tradeUpper),
  price: rangeOf(fields.priceFloor, fields.priceUpper),
  time: rangeOf(fields.timeFloor, fields.timeUpper, readTime),
})

/** Why no deal can lie within the bounds, if none can. */
export function faultOf(fields: FilterFields) {
  const ranges = Object.values(rangesOf(fields))
  if (ranges.flatMap(Object.values).some(Number.isNaN)) return '时间格式如 09:30:00'
  return ranges.some(({ least, most }) => least > most) ? '下限不能大于上限' : ''
}

const isWithin = (value: number, { least, most }: Range) => value >= least && value <= most

/** Whether a deal lies within all bounds, or on them. */
export function filterOf(fields: FilterFields): DealTest {
  const { lots, price, time } = rangesOf(fields)
  return (tick, reading) =>
    isWithin(tick.time, time) &&
    isWithin(tick.price, price) &&
    isWithin(lotsOf(tick, reading), lots)
}
