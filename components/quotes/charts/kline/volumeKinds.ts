import { Period } from '../hub/periods'
import type { KlineBar } from './bars'

/** What the volume window can show: lots, money or the share of all shares that was traded. */
const kinds: readonly (readonly [name: string, read: (bar: KlineBar) => number])[] = [
  ['VOL', (bar) => bar.volume],
  ['AMO', (bar) => bar.balance],
  ['TUR', (bar) => bar.turnover],
]

/** Those that any bar has; bars of up to an hour tell no turnover rate. */
export const volumeKindsOf = (bars: readonly KlineBar[], period: number): string[] =>
  kinds
    .filter(([name]) => name !== 'TUR' || period >= Period.Day)
    .filter(([, read]) => bars.some((bar) => read(bar) > 0))
    .map(([name]) => name)
