import { fraction, hash, hashText } from '../market/random'
import type { Security } from '../market/security'
import { calendarOf } from '../market/time/calendar'

export type Kind = 'news' | 'bulletin' | 'research'

/** One of the lists in which items stand: a company's own, that of a category, or that of everything. */
export interface Column {
  kind: Kind
  own?: Security
  category: string
}

/** Minutes between two items of one kind. */
const spacing: Record<Kind, number> = { news: 7, bulletin: 45, research: 90 }

const [MINUTE, DAY] = [60_000, 86_400_000]

/** Between which minutes of a day each kind is published. Companies and brokers rest on the exchanges' holidays. */
const deskHours: Record<Kind, [from: number, until: number, everyDay?: boolean]> = {
  news: [390, 1410, true],
  bulletin: [420, 1320],
  research: [450, 1200],
}

/** Counts the time in which a kind is published, and finds the moment at which so much of it had passed. */
function deskOf(kind: Kind) {
  const [from, until, everyDay] = deskHours[kind]
  const length = (until - from) * MINUTE
  const { days, indexAt } = calendarOf('china')
  return {
    passedAt(time: number) {
      const day = Math.floor(time / DAY)
      const dayIndex = everyDay ? day : indexAt(day)
      const isOpen = everyDay || days[dayIndex] === day
      const ofDay = time - day * DAY - from * MINUTE
      return dayIndex * length + (isOpen ? Math.max(0, Math.min(length, ofDay)) : length)
    },
    momentAfter(passed: number) {
      const dayIndex = Math.floor(passed / length)
      return (
        (everyDay ? dayIndex : days[dayIndex]!) * DAY + from * MINUTE + passed - dayIndex * length
      )
    },
  }
}

/** Whether a list leaves anything out. */
export const isChosen = ({ own, category }: Column) => own !== undefined || category !== ''

/** When the items of a list come out, by their numbers. */
export function issuesOf(column: Column) {
  const { kind, own, category } = column
  // One company is not in the news every few minutes, and only a ticker's category is.
  const rarity = own ? 60 : category && !category.endsWith('_fast') ? 3 : 1
  const step = spacing[kind] * MINUTE * rarity
  const desk = deskOf(kind)
  const seedOf = (slot: number) => hash(slot, kind.length, own?.seed ?? 0)
  // No two categories keep the same hours.
  const authorOf = (slot: number) =>
    category ? hash(seedOf(slot), hashText(category)) : seedOf(slot)
  const publishedAfter = (slot: number) =>
    (slot - (isChosen(column) ? fraction(authorOf(slot), 13) / 2 : 0)) * step
  return {
    newestAt(now: number): number {
      const passed = desk.passedAt(now)
      const next = Math.floor(passed / step) + 1
      return publishedAfter(next) <= passed ? next : next - 1
    },
    at: (slot: number) => ({
      seed: seedOf(slot),
      author: authorOf(slot),
      time: desk.momentAfter(publishedAfter(slot)),
    }),
  }
}
