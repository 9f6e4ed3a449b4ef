import { Period } from '@/components/quotes/charts/hub/periods'

/** The periods of a bond's bars, in the order of F8. */
export const periodNames = new Map<number, string>([
  [Period.Day, '日线'],
  [Period.Week, '周线'],
  [Period.Month, '月线'],
  [Period.Year, '年线'],
])

export function periodAfter(period: number): number {
  const periods = [...periodNames.keys()]
  return periods[periods.indexOf(period) + 1] ?? Period.Day
}

/** Bonds have no other adjustment. */
export const FORWARD = 1
