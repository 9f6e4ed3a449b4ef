import type { SnapshotRecord } from '@/contract/security'
import type { PremiumRecord } from '@/contract/services/market'
import { clockAtOffset } from '@/dictionaries/market/clock'
import { liveRequests } from '../requests'
import { SNAPSHOTS } from '../types'
import { lastRecord, subscribersOf, wantedKeys } from '../wantedCodes'

const FUNCTION = 'subscribe_premium_rate'
const INTERVAL = 3_000
const BEIJING = 8

/** By type, then by key: A/B and A/H rates come in the same member, so they must never meet in one record. */
type Rates = Map<number, Map<string, PremiumRecord>>

let timer: ReturnType<typeof setTimeout> | undefined
let round = 0

const isTraded = (key: string) =>
  (lastRecord(SNAPSHOTS, key) as SnapshotRecord | undefined)?.trade_status === 'TRADE'

/** Rates move from Shanghai's auction until Hong Kong's, and as long as anything that is shown is traded: a twin may still be. */
function mayMove() {
  const { time } = clockAtOffset(new Date(), BEIJING)
  return (time >= 900 && time < 1615) || wantedKeys(SNAPSHOTS).some(isTraded)
}

const typesOf = (keys: string[]) =>
  new Set([...subscribersOf(FUNCTION, keys)].flatMap(({ rateTypes }) => rateTypes))

/** Each kind of rate, of the securities that anybody shows it for. */
async function fetchRates(keys: string[]): Promise<Rates> {
  async function ask(type: number) {
    const en_prod_code = keys.filter((key) => typesOf([key]).has(type)).join()
    const rates = await liveRequests()
      .getPremiumRate({ en_prod_code, qsp_premium_query_type: type })
      // A failure is in the log already, and the next round asks again.
      .catch(() => [])
    const byKey = new Map(rates.map((rate) => [`${rate.prod_code}.${rate.finance_mic}`, rate]))
    return [type, byKey] as const
  }
  return new Map(await Promise.all([...typesOf(keys)].map(ask)))
}

function deliverRates(keys: string[], rates: Rates) {
  for (const key of keys) {
    for (const subscriber of subscribersOf(FUNCTION, [key])) {
      const own = subscriber.rateTypes.flatMap((type) => rates.get(type)?.get(key) ?? [])
      if (own.length) subscriber.add(key, Object.assign({}, ...own) as PremiumRecord)
    }
  }
}

async function poll(own: number, isFirst = false) {
  const keys = wantedKeys(FUNCTION)
  if (!keys.length) return
  const rates = isFirst || mayMove() ? await fetchRates(keys) : undefined
  if (own !== round) return
  if (rates) deliverRates(keys, rates)
  timer = setTimeout(poll, INTERVAL, own)
}

/** Asks at once, and then again and again while anybody wants rates. */
export async function followPremiumRates() {
  clearTimeout(timer)
  await poll(++round, true)
}
