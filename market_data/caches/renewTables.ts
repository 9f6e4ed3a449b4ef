import { logFailure } from '@/app_shell/utils/logFailure'
import { retries } from '@/app_shell/utils/retries'
import { zuf } from '@/app_shell/zuf'
import { clearFormerDays } from '../live/snapshot/deliverSnapshot'
import { mergeSummaries } from './marketTables'
import { readTable } from './readTables'
import { forgetTradePeriods } from './tradePeriods'
import { hasTable, holdsMarket } from './waitForTables'

/** Announcements of one morning come in a row. */
const COLLECTING_TIME = 1_000
/** A new day waits no longer than this for its tables. */
const PATIENCE = 5_000

/** Markets whose tables are yesterday's, or not there at all. */
const stale = new Set<string>()
/** Markets whose table the servers keep from this user, though not their summary. */
const refused = new Set<string>()
export const isTableRefused = (market: string) => refused.has(market)
const again = retries()

export function retryLater(failed: readonly string[]) {
  for (const market of failed) stale.add(market)
  if (stale.size) again.later(() => readAnew([...stale]))
  else again.succeeded()
}

async function readAnew(asked: string[]) {
  for (const market of asked) stale.delete(market)
  try {
    const loaded = await zuf.api.pluginFin.cache.updateCache(asked)
    if (!loaded) return retryLater([])
    const tables = Object.entries(loaded.marketDetail)
    await Promise.all(tables.map(([market, pieces]) => readTable(market, pieces)))
    mergeSummaries(loaded.marketSummary)
    clearFormerDays()
    for (const market of asked)
      if (hasTable(market) || holdsMarket(loaded.failed, market)) refused.delete(market)
      else refused.add(market)
    retryLater(loaded.failed)
  } catch (error) {
    logFailure(`The tables of ${asked.join()} were not read anew`, error)
    retryLater(asked)
  }
}

let markets = new Set<string>()
let waiting: (() => void)[] = []
let timer: ReturnType<typeof setTimeout> | undefined

async function refresh() {
  const [asked, callers] = [[...markets], waiting]
  markets = new Set()
  waiting = []
  // A market that has had no table for hours is asked for seldom: what is new must not wait so long.
  again.succeeded()
  // Whoever waits shows a new trading day, with or without new tables.
  const release = () => callers.forEach((resolve) => resolve())
  const patience = setTimeout(release, PATIENCE)
  await readAnew(asked)
  clearTimeout(patience)
  release()
}

/** Reads the tables of markets anew, together with those asked for within the same second. */
export function updateMarketData(market: string | string[], callback?: () => void): Promise<void> {
  for (const each of [market].flat()) markets.add(each)
  forgetTradePeriods()
  clearTimeout(timer)
  timer = setTimeout(() => void refresh(), COLLECTING_TIME)
  const done = new Promise<void>((resolve) => waiting.push(resolve))
  if (callback) void done.then(callback)
  return done
}
