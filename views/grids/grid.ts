import { Period } from '@/components/quotes/charts/hub/periods'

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

export const barPeriods: PeriodChoice[] = [
  { name: '日线', value: Period.Day },
  { name: '周线', value: Period.Week },
  { name: '月线', value: Period.Month },
  { name: '年线', value: Period.Year },
  ...['1分', '5分', '15分', '30分', '60分'].map((name, place) => ({ name, value: place + 1 })),
]

export const allPeriods: PeriodChoice[] = [{ name: '分时', value: Period.Minutes }, ...barPeriods]

export const periodName = (code: number) => allPeriods.find(({ value }) => value === code)?.name

/** The bars that follow in the menu; the day's minutes stay. */
export function nextBars(code: number) {
  const place = barPeriods.findIndex(({ value }) => value === code)
  return place < 0 ? code : barPeriods[(place + 1) % barPeriods.length]!.value
}

/** Where the next or the previous page begins. Beyond either end of the list lies the other one. */
export function turnPage(begin: number, direction: 'up' | 'down', size: number, total: number) {
  if (total <= size) return 0
  if (direction === 'down') return begin + size < total ? begin + size : 0
  return begin ? Math.max(0, begin - size) : total - size
}
