import type { PairedTick } from '@/components/quotes/detail/tape/history'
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

/** "09:30" and "09:30:00" → 93000 */
const readTime = (text: string) => Number(text.replaceAll(':', '').padEnd(6, '0'))

function between(floor: string, upper: string, read: (text: string) => number = Number) {
  const [least, most] = [floor ? read(floor) : -Infinity, upper ? read(upper) : Infinity]
  return (value: number) => value >= least && value <= most
}

/** Whether a deal lies within all bounds, or on them. */
export function filterOf(fields: FilterFields): DealTest {
  const hasLots = between(fields.tradeFloor, fields.tradeUpper)
  const hasPrice = between(fields.priceFloor, fields.priceUpper)
  const hasTime = between(fields.timeFloor, fields.timeUpper, readTime)
  return (tick, reading) =>
    hasTime(tick.time) && hasPrice(tick.price) && hasLots(lotsOf(tick, reading))
}
