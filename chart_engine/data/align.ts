import type { PriceBar } from '../types/bars'
import { isSamePart } from './buildPeriod'
import { compareTime } from './order'

/**
 * Lays another security's rows onto the main bars: one row for each main bar from the first row on.
 * Bars of longer periods end on different days where one of the two was suspended or its market was
 * closed, so a row of such a period belongs to the main bar of the same month, or else to the one in
 * whose time it ends. A main bar without a row gets a flat one at the last close.
 */
export function alignRows(
  main: readonly PriceBar[],
  rows: readonly PriceBar[],
  isLongPeriod = false,
  period = 0,
): PriceBar[] {
  const aligned: PriceBar[] = []
  let next = 0
  let last: PriceBar | undefined
  main.forEach((bar, index) => {
    let match: PriceBar | undefined
    const before = main[index - 1]
    for (; next < rows.length; next++) {
      const row = rows[next]!
      const isOwn = isLongPeriod && isSamePart(period, row.Date, bar.Date)
      if (!isOwn && compareTime(row, bar) > 0) break
      last = row
      const isInside = isLongPeriod && before !== undefined && compareTime(row, before) > 0
      match = isOwn || isInside || compareTime(row, bar) === 0 ? row : undefined
    }
    if (match) aligned.push({ ...match, Date: bar.Date, Time: bar.Time })
    else if (last) aligned.push(flatBar(bar, last))
  })
  return aligned
}

function flatBar({ Date, Time }: PriceBar, { Close, name, Px_precision }: PriceBar): PriceBar {
  return {
    Date,
    Time,
    Open: Close,
    High: Close,
    Low: Close,
    Close,
    YClose: Close,
    Vol: 0,
    Amount: 0,
    Position: 0,
    FlowCapital: 0,
    turnoverRatio: 0,
    name,
    Px_precision,
  }
}
