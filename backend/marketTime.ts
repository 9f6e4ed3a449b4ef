import { realDate, type MarketClock } from './market/time/clock'
import type { Storage } from './storage'

const EVERY = 30_000

/** Where the market stood that was begun today. */
export function marketTimeOf(storage: Storage): number | undefined {
  const row = storage.prepare('SELECT time FROM market_time WHERE date = ?').get(realDate())
  return (row as { time: number } | undefined)?.time
}

/** Notes the market's time, also for a process that is killed. Answers how to stop, which notes it once more. */
export function keepMarketTime(storage: Storage, clock: MarketClock): () => void {
  const forget = storage.prepare('DELETE FROM market_time')
  const insert = storage.prepare('INSERT INTO market_time VALUES (?, ?)')
  // One that is left on over night is still yesterday's: the next start shows today's.
  const begun = realDate()
  const write = storage.transaction(() => {
    forget.run()
    insert.run(begun, Math.floor(clock.now()))
  })
  /** A full disk is no reason to end. */
  function note() {
    try {
      write()
    } catch (error) {
      console.error("The market's time was not noted:", String(error))
    }
  }
  const timer = setInterval(note, EVERY)
  return () => {
    clearInterval(timer)
    note()
  }
}
