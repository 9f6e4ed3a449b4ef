import { settlementBefore } from '@/components/quotes/charts/kline/bars'
import { barNumbers } from '@/components/quotes/charts/series/seriesDays'
import type { SnapshotRecord } from '@/contract/security'
import { joinByTime } from '@/dictionaries/time/joinByTime'
import { barMinutes } from '@/dictionaries/time/periods'
import { type BarKind, barKindOf, groupsOf } from './barKinds'
import type { Bar, BarRow } from './bars'
import { askPage, type BarPage, DAYS, type Subject } from './requests'

/** The bars of a subject as far as they are loaded, the oldest first. */
export class History {
  readonly kind: BarKind
  rows: BarRow[] = []
  private series: BarPage[] = []
  private older?: Promise<number>
  private quote: Partial<SnapshotRecord> = {}

  private constructor(readonly subject: Subject) {
    this.kind = barKindOf(subject.security)
  }

  static async load(subject: Subject): Promise<History> {
    const history = new History(subject)
    history.hold(await history.askAll((group) => askPage(subject, group)))
    return history
  }

  get hasOlder(): boolean {
    return this.series.some(({ hasOlder }) => hasOlder)
  }

  /** Puts a page before the rows, and answers how many that were. Callers share a page that is under way. */
  loadOlder(): Promise<number> {
    return (this.older ??= this.askOlder().finally(() => (this.older = undefined)))
  }

  private async askOlder(): Promise<number> {
    const pages = await this.askAll(async (group, { bars: [before], hasOlder }) => {
      if (!hasOlder || !before) return { bars: [], hasOlder: false }
      const page = await askPage(this.subject, group, { before })
      // A page ends with the bar that it was asked by.
      const bars = page.bars.filter(({ time }) => time < before.time)
      return { bars, hasOlder: page.hasOlder && bars.length > 0 }
    })
    const { length } = this.rows
    this.hold(pages.map((page, i) => ({ ...page, bars: [...page.bars, ...this.series[i]!.bars] })))
    return this.rows.length - length
  }

  /** Asks for the newest bar again. Those of minutes have followed no quotes: a page brings all that came since. */
  async refreshNewest(): Promise<void> {
    const { period } = this.subject
    const range = barMinutes[period] ? {} : { count: 1 }
    const pages = await this.askAll((group) => askPage(this.subject, group, range))
    this.hold(
      this.series.map((held, i) => {
        const last = held.bars.at(-1)
        const newer = pages[i]!.bars.filter(({ time }) => time >= (last?.time ?? 0))
        const isSame = last && newer[0] && isSameBar(last, newer[0], period)
        return { ...held, bars: [...(isSame ? held.bars.slice(0, -1) : held.bars), ...newer] }
      }),
    )
  }

  private askAll(ask: (group: number | undefined, held: BarPage) => Promise<BarPage>) {
    return Promise.all(groupsOf(this.kind).map((group, i) => ask(group, this.series[i]!)))
  }

  /** Every bar changes from the close before it, also across the border of two pages; the newest day as its quote does. */
  private hold(series: BarPage[]) {
    this.series = series
    for (const { bars } of series) {
      for (const [i, bar] of bars.entries())
        bar.base = bars[i - 1]?.close ?? (this.kind.hasBase ? bar.base : bar.open)
    }
    this.measureNewest()
    const all = series.map(({ bars }) => bars)
    this.rows = joinByTime(all, ({ time }) => time).map(({ items }) => items)
  }

  /** The newest day changes from what its quote does, as far as one has come. */
  measureNewest(quote = this.quote) {
    this.quote = quote
    const { period, security } = this.subject
    if (period !== DAYS) return
    for (const { bars } of this.series) {
      const newest = bars.at(-1)
      if (newest) newest.base = settlementBefore(bars, security, newest.time, quote) ?? newest.base
    }
  }
}

/** The bar of a longer period bears the date of its latest day. */
function isSameBar(held: Bar, newest: Bar, period: number) {
  const numberOf = barNumbers[period] ?? Number
  return numberOf(held.time) === numberOf(newest.time)
}
