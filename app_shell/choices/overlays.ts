/*
 * Keeps the securities laid over charts in page storage, one record for each storage key. A record
 * maps names such as `a.kline`, made of symbol and line type, to lists of items. A change reads
 * the whole record, passes it through a function that returns a new one, and writes that back.
 */
import type { StockCodeKey } from '@/contract/security'
import { storage } from '../storage/pageStorage'

/** A security that the user laid over a chart. */
export interface OverlaySymbolItem extends Partial<StockCodeKey> {
  Symbol: string
  symbolTypeCode?: string
  marketCode?: string
  stockCodeKey?: StockCodeKey
}

type Overlays = Record<string, OverlaySymbolItem[]>

/** The records in which each kind of chart keeps its lists. */
export const overlayRecords = {
  bars: 'klineOverlaySymbol',
  fund: 'fundOverlaySymbol',
  minutes: 'trendOverlaySymbol',
} as const

export const OverlayOperation = {
  Add: 0,
  Remove: 1,
  Clear: 2,
  ClearSecurity: 3,
  ClearAll: 5,
} as const
export type OverlayOperation = (typeof OverlayOperation)[keyof typeof OverlayOperation]

/**
 * Names that the record does not have are ignored, and the record passed in stays as it is.
 */
function without(overlays: Overlays, ...lists: string[]): Overlays {
  return Object.fromEntries(Object.entries(overlays).filter(([name]) => !lists.includes(name)))
}

type Change = (
  overlays: Overlays,
  target: { list: string; symbol: string },
  item?: OverlaySymbolItem,
) => Overlays

const changes: Record<OverlayOperation, Change> = {
  // Nothing looks for duplicates: adding the same `Symbol` twice keeps two items, and one removal
  // takes out both.
  [OverlayOperation.Add]: (overlays, { list }, item) =>
    item ? { ...overlays, [list]: [...(overlays[list] ?? []), item] } : overlays,
  // Taking out the last item leaves an empty list under its name, whereas `Clear` drops the name
  // itself.
  [OverlayOperation.Remove]: (overlays, { list }, item) => ({
    ...overlays,
    [list]: (overlays[list] ?? []).filter(({ Symbol }) => Symbol !== item?.Symbol),
  }),
  [OverlayOperation.Clear]: (overlays, { list }) => without(overlays, list),
  [OverlayOperation.ClearSecurity]: (overlays, { symbol }) =>
    without(overlays, `${symbol}.trend`, `${symbol}.kline`),
  // Empties the one record whose key was given; those of the other kinds of chart stay.
  [OverlayOperation.ClearAll]: () => ({}),
}

export function setOverlaySymbolDataStorage(
  key: string,
  operation: OverlayOperation,
  symbol: string,
  lineType: string,
  item?: OverlaySymbolItem,
) {
  const target = { list: `${symbol}.${lineType}`, symbol }
  const overlays = storage.get<Overlays>(key) ?? {}
  storage.set(key, changes[operation](overlays, target, item))
}

/** Takes a security off all charts. */
export function removeOverlaidSymbol(Symbol: string) {
  const remove = changes[OverlayOperation.Remove]
  for (const key of Object.values(overlayRecords)) {
    const overlays = storage.get<Overlays>(key) ?? {}
    // Each step hands its new record to the next, so all lists are filtered before the single
    // write. `symbol` may be empty because a removal looks at `list` alone.
    const change = (rest: Overlays, list: string) => remove(rest, { list, symbol: '' }, { Symbol })
    storage.set(key, Object.keys(overlays).reduce(change, overlays))
  }
}

/**
 * Gives undefined for a list that was never made or was cleared, but an empty array for one whose
 * items were removed one by one.
 */
export const getOverlaySymbolDataStorage = (key: string, symbol: string, lineType: string) =>
  storage.get<Overlays>(key)?.[`${symbol}.${lineType}`]
