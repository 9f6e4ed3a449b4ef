import type { KlineBar } from '@/dictionaries/series/bars'
import { Period } from '../hub/periods'

/** What the volume window can show: lots, money or the share of all shares that was traded. */
const kinds: readonly (readonly [name: string, read: (bar: KlineBar) => number])[] = [
  ['VOL', (bar) => bar.vol],
  ['AMO', (bar) => bar.amount],
  ['TUR', (bar) => bar.turnover_ratio],
]

/** The kinds that any of the bars has; bars of up to an hour tell no turnover rate. */
export const volumeKindsOf = (bars: readonly KlineBar[], period: number): string[] =>
  kinds
    .filter(([name]) => name !== 'TUR' || period >= Period.Day)
    .filter(([, read]) => bars.some((bar) => read(bar) > 0))
    .map(([name]) => name)
