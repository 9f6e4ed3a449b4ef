import type { StockCodeKey } from '@/contract/security'
import { ChartLanguage } from '../constants/languages'
import type { BarSeries } from '../types'

/** What a chart is about. Its windows, axes, titles and labels read it when they draw: nobody keeps a copy. */
export class Subject {
  Symbol = ''
  Name = ''
  StockCodeKey?: StockCodeKey
  SymbolTypeCode?: string
  Period = 0
  Px_precision?: number | null
  LanguageID: number = ChartLanguage.CN
  /** Each point is a trade, and its time has seconds. */
  IsTick = false
  /** The points that are shown. */
  series: BarSeries | null = null
  /** The points that came, where they are adjusted or put together before they are shown. */
  received: BarSeries | null = null
  /** What prices are compared with. */
  base?: number
}

const NAMES = [
  'Symbol',
  'Name',
  'StockCodeKey',
  'SymbolTypeCode',
  'Period',
  'Px_precision',
  'LanguageID',
  'IsTick',
] as const

abstract class Owner {
  abstract readonly subject: Subject
}
for (const name of NAMES) {
  Object.defineProperty(Owner.prototype, name, {
    get(this: Owner) {
      return this.subject[name]
    },
    set(this: Owner, value: never) {
      this.subject[name] = value
    },
  })
}

/** The base of whatever is asked for its subject as if that were its own. */
export const SubjectOwner = Owner as abstract new () => Owner &
  Pick<Subject, (typeof NAMES)[number]>
