/*
 * Builds a market with a standing clock, so that tests find the same minute however long they run,
 * and joins it with its sectors, bars and rights into the source that the quote code reads. The
 * result offers those parts singly and as one source, with shortcuts to read or set a price.
 */
import { createMarket, type MarketOptions } from '../market'
import { createBars } from '../market/history/bars'
import { createSectors } from '../market/sectors'
import type { Family } from '../market/universe/family'
import { createRights } from '../quote/rights'
import { findAsked, snapshotTable } from '../quote/source'

/** A small market whose clock stands some seconds into a minute, read as the quote servers read it. */
export function stoppedMarket(options: MarketOptions, families?: readonly Family[]) {
  // The caller's options come last and so replace these defaults.
  const market = createMarket({ clock: '14:10', speed: 0, securities: 600, ...options }, families)
  // Adds 25 seconds: 14:10:00 becomes 14:10:25.
  market.clock.set(market.clock.now() + 25_000)
  const rights = createRights(market.universe)
  const source = { market, sectors: createSectors(market), bars: createBars(market), rights }

  const securityOf = (key: string) => market.universe.find(key)!

  function read<T = number>(key: string, field = 'last_px'): T {
    // Only one field is asked for, so its value is the first of the row.
    const row = snapshotTable(source, findAsked(source, [key]), [field])[key]
    if (!row) throw new Error(`no security ${key}`)
    return row[0] as T
  }

  return {
    ...source,
    source,
    securityOf,
    read,
    minute: Math.floor(market.clock.now() / 60_000),
    setPrice: (key: string, price: number) => market.setPrice(securityOf(key), price),
  }
}

export type StoppedMarket = ReturnType<typeof stoppedMarket>
