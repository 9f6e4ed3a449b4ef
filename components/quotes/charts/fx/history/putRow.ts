import type { TickRow } from '../tickRows'

const compare = (a: TickRow, b: TickRow) => a.date - b.date || Number(a.time) - Number(b.time)

/**
 * Puts a quote's prices among rows that are in the order of time, and answers the index that changed. They join the row
 * of their moment; nothing changes where their lines have a later price already.
 */
export function putRow(rows: TickRow[], row: TickRow): number | undefined {
  const { date: _date, time: _time, ...prices } = row
  const ids = Object.keys(prices)
  let index = rows.length - 1
  for (; index >= 0 && compare(rows[index]!, row) > 0; index--)
    if (ids.some((id) => rows[index]![id] !== undefined)) return undefined

  const known = rows[index]
  if (!known || compare(known, row) < 0) rows.splice(++index, 0, row)
  else if (ids.every((id) => known[id] === row[id])) return undefined
  // A row of the cache must stay as it came.
  else rows[index] = { ...known, ...row }
  return index
}
