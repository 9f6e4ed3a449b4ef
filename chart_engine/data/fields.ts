import { barFields } from '@/dictionaries/series/bars'

/** What packets call the figures of a bar. */
const columnNames = {
  ...barFields,
  time: 'time',
  px_change: 'px_change',
  increase: 'increase',
  preclose_px: 'preclose_px',
}

/**
 * Where each field stands in a packet's rows, -1 for one that they lack.
 * A packet that does not name its columns has them in the order of the names asked for.
 */
export function MapKLineFields<Name extends string>(
  names: readonly Name[],
  columns?: readonly string[],
): Record<Name, number> {
  const positions = names.map((name, index) => {
    if (!columns) return [name, index]
    const column = columnNames[name as keyof typeof columnNames]
    return [name, column ? columns.indexOf(column) : -1]
  })
  return Object.fromEntries(positions) as Record<Name, number>
}
