import { Period } from '@/components/quotes/charts/hub/periods'
import { periodName } from '@/components/quotes/charts/period_bar/periodList'

export interface GridShape {
  /** Rows. */
  lineClick: number
  columnClick: number
}

export const cellCount = ({ lineClick, columnClick }: GridShape) => lineClick * columnClick

export const gridStyle = ({ lineClick, columnClick }: GridShape) => ({
  gridTemplate: `repeat(${lineClick}, minmax(0, 1fr)) / repeat(${columnClick}, minmax(0, 1fr))`,
})

export interface PeriodChoice {
  name: string
  value: number
}

export const choiceOf = (value: number): PeriodChoice => ({ name: periodName(value)!, value })

const { Minutes, Day, Week, Month, Year } = Period
export const barPeriods = [Day, Week, Month, Year, 1, 2, 3, 4, 5].map(choiceOf)
export const allPeriods = [choiceOf(Minutes), ...barPeriods]

/** The bars that follow in the menu; the day's minutes stay. */
export function nextBars(code: number) {
  const index = barPeriods.findIndex(({ value }) => value === code)
  return index < 0 ? code : barPeriods[(index + 1) % barPeriods.length]!.value
}

/** Where the next or the previous page begins. Beyond either end of the list lies the other one. */
export function turnPage(begin: number, direction: 'up' | 'down', size: number, total: number) {
  if (total <= size) return 0
  if (direction === 'down') return begin + size < total ? begin + size : 0
  return begin ? Math.max(0, begin - size) : total - size
}
