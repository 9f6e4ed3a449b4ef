import { AddDays } from '@/dictionaries/time/ranges'

/** How far back a day is looked for, by the calendar. */
const MOST_DAYS_BACK = 30

/** The days of a security that are over. Each is asked for once, unless it got no answer. */
export class DayCache<Row> {
  private readonly days = new Map<number, Promise<readonly Row[]>>()

  constructor(private readonly ask: (date: number) => Promise<readonly Row[]>) {}

  day(date: number): Promise<readonly Row[]> {
    let rows = this.days.get(date)
    if (!rows) {
      this.days.set(date, (rows = this.ask(date)))
      rows.catch(() => this.days.delete(date))
    }
    return rows
  }

  /** Up to so many days with rows before a date, the oldest first. */
  async before(today: number, count: number): Promise<(readonly Row[])[]> {
    const found: (readonly Row[])[] = []
    for (let searched = 0; searched < MOST_DAYS_BACK && found.length < count;) {
      // As many days as are missing will be needed in any case, so they are asked for together.
      const length = Math.min(count - found.length, MOST_DAYS_BACK - searched)
      const dates = Array.from({ length }, (_, i) => AddDays(today, -(searched + i + 1)))
      for (const rows of await Promise.all(dates.map((date) => this.day(date))))
        if (rows.length) found.unshift(rows)
      searched += length
    }
    return found
  }
}
