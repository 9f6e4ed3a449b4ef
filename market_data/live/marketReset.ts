import { logFailure } from '@/app_shell/utils/logFailure'
import { retries } from '@/app_shell/utils/retries'
import { zuf } from '@/app_shell/zuf'
import { marketOfKey } from '@/dictionaries/market/codesOf'
import { dayMarketOf } from '@/dictionaries/market/dayMarkets'
import { rootOf } from '@/dictionaries/market/tableMarkets'
import { inBackground, liveRequests } from './requests'

/** Tells of a code whether the new day of some markets is also its own. */
export function sharesDayWith(markets: readonly string[]) {
  const roots = new Set(markets.map(rootOf))
  return (key: string) => {
    const market = marketOfKey(key)
    return roots.has(market) || roots.has(dayMarketOf(market))
  }
}

/** Markets whose tables are read, and whose views do not know it yet. */
const ready = new Set<string>()

function announce() {
  const markets = [...ready]
  ready.clear()
  zuf.channel.publish('quote/marketReset', markets)
}

/**
 * Tells every view that its market begins a new day: after the market tables are new, and also when they could not
 * be read. Markets that are ready together are announced together.
 */
export async function beginMarketDay(markets: string[]) {
  if (!markets.length) return
  try {
    await liveRequests().updateMarketData(markets)
  } catch (error) {
    logFailure(`The market tables of ${markets.join()} could not be read anew`, error)
  }
  if (!ready.size) setTimeout(announce)
  for (const market of markets) ready.add(market)
}

const again = retries()

/**
 * A day that began while the connection was gone has been announced to nobody. Servers that come back are busy: who does
 * not tell its day is asked again.
 */
export async function catchUpOnMarketDays(markets?: readonly string[]) {
  const { begun, silent } = await liveRequests().findNewDays(markets)
  if (silent.length) again.later(() => inBackground(catchUpOnMarketDays(silent)))
  else again.succeeded()
  await beginMarketDay(begun)
}
