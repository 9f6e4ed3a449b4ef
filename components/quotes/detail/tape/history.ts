import type { StockCodeKey } from '@/contract/security'
import { keyOf } from '@/dictionaries/identity/securities'
import { isFigure } from '@/dictionaries/market/values'
import { rowsOf } from '@/dictionaries/series/rowsOf'
import { joinByTime } from '@/dictionaries/time/joinByTime'
import { getTickData } from '@/market_data/history/fetches'
import { readTick, type Tick } from './ticks'

/** The size of a page that holds all. */
export const WHOLE_DAY = -1
/** The most ticks of one answer. */
const LONGEST_PAGE = 10_000
const FORWARD = 2

export interface TickPage {
  /** Ticks newer than the page. */
  skipped: number
  size: number
  /** Which of its series, where a security has several. */
  businessType?: number
}

async function ask(key: string, businessType: number | undefined, range: object) {
  const { tickData } = await getTickData({
    prod_code: key,
    ...range,
    ...(businessType && { business_type: businessType }),
  })
  return rowsOf(tickData.data.tick, key).map(readTick)
}

/** Counted from the opening, positions stay where they are while new trades come. */
async function askWholeDay(key: string, businessType?: number) {
  let ticks: Tick[] = []
  for (;;) {
    const range = { search_direction: FORWARD, start_pos: ticks.length, data_count: LONGEST_PAGE }
    const page = await ask(key, businessType, range)
    ticks = ticks.concat(page)
    if (page.length < LONGEST_PAGE) return ticks
  }
}

/** Ticks of today, oldest first. */
export function loadTicks(security: StockCodeKey, { skipped, size, businessType }: TickPage) {
  const key = keyOf(security)
  if (size === WHOLE_DAY) return askWholeDay(key, businessType)
  return ask(key, businessType, { data_count: size, ...(skipped && { start_pos: skipped }) })
}

/** A tick with the price that another series had at its time: the ask of a bid, the yield of a price. */
export interface PairedTick extends Tick {
  paired?: number
}

/** A page of one series with the prices of a second one, which may have more ticks or fewer. */
export async function loadPairedTicks(
  security: StockCodeKey,
  page: TickPage & { pairedType: number },
  orderOf: (tick: Tick) => number,
): Promise<PairedTick[]> {
  const isWhole = page.size === WHOLE_DAY
  const reach = isWhole ? WHOLE_DAY : Math.min(2 * (page.skipped + page.size), LONGEST_PAGE)
  const loadOthers = (size: number) =>
    loadTicks(security, { skipped: 0, size, businessType: page.pairedType })
  const own = await loadTicks(security, page)
  // The second series, asked for later, holds all that the first does: a tick between two answers would lack its pair.
  const newest = await loadOthers(reach)
  const fallsShort = newest.length === reach && own[0] && orderOf(newest[0]!) >= orderOf(own[0])
  const others = fallsShort ? await loadOthers(WHOLE_DAY) : newest
  return joinByTime([own, others], orderOf).flatMap(({ items: [tick, other] }) =>
    tick ? [{ ...tick, paired: isFigure(other?.price) ? other.price : undefined }] : [],
  )
}
