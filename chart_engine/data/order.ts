import type { PriceBar } from '../types/bars'

/** Below 0 when `a` is the earlier bar. Bars without a time stand for their whole day. */
export function compareTime(a: PriceBar, b: PriceBar): number {
  return a.Date - b.Date || (a.Time ?? 0) - (b.Time ?? 0)
}
