import { clockAtOffset } from '@/dictionaries/market/clock'
import { liveRequests, type PremiumRate } from '../requests'
import { deliver, lastRecord, subscribersOf, wantedKeys } from '../wantedCodes'

const FUNCTION = 'subscribe_premium_rate'
const INTERVAL = 3_000
const BEIJING = 8

let timer: ReturnType<typeof setTimeout> | undefined
let round = 0

/** Rates move while Shanghai and Hong Kong trade. */
function isTradingTime() {
  const { time } = clockAtOffset(new Date(), BEIJING)
  return time >= 900 && time < 1600
}

/** All kinds of rate that anybody shows. */
async function fetchRates(keys: string[]): Promise<PremiumRate[]> {
  const types = new Set([...subscribersOf(FUNCTION, keys)].flatMap(({ rateTypes }) => rateTypes))
  const en_prod_code = keys.join()
  const ask = (type: number) =>
    liveRequests().getPremiumRate({ en_prod_code, qsp_premium_query_type: type })
  return (await Promise.all([...types].map(ask))).flat()
}

function deliverRates(rates: PremiumRate[]) {
  const records = new Map<string, object>()
  for (const rate of rates) {
    const key = `${rate.prod_code}.${rate.finance_mic}`
    records.set(key, { ...(records.get(key) ?? lastRecord(FUNCTION, key)), ...rate })
  }
  for (const [key, record] of records) deliver(FUNCTION, key, record)
}

async function poll(own: number, isFirst = false) {
  const keys = wantedKeys(FUNCTION)
  if (!keys.length) return
  // A failure is in the log already, and the next round asks again.
  const rates = isFirst || isTradingTime() ? await fetchRates(keys).catch(() => []) : []
  if (own !== round) return
  deliverRates(rates)
  timer = setTimeout(poll, INTERVAL, own)
}

/** Asks at once, and then again and again while anybody wants rates. */
export async function followPremiumRates() {
  clearTimeout(timer)
  await poll(++round, true)
}
