import { log } from '@/app_shell/utils/log'
import { failureText } from '@/app_shell/utils/failureText'
import { zuf } from '@/app_shell/zuf'
import { liveRequests } from './requests'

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
    log(
      `The market tables of ${markets.join()} could not be read anew: ${failureText(error)}`,
      'error',
    )
  }
  if (!ready.size) setTimeout(announce)
  for (const market of markets) ready.add(market)
}

/** A day that began while the connection was gone has been announced to nobody. */
export const catchUpOnMarketDays = async () => beginMarketDay(await liveRequests().findNewDays())
