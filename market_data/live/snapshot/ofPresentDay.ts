import { NO_VALUE, type SnapshotRecord } from '@/contract/security'
import { isPrice } from '@/dictionaries/market/values'
import { words } from '@/dictionaries/words'
import { dayOfType } from '../../caches/presentDay'

type Prices = Partial<SnapshotRecord>

/**
 * Deals and offers of bonds, their forwards, repos and rate swaps. What is released once a day, such as a valuation or a
 * closing curve, holds until the next release.
 */
const dealt = new Set(
  words(`
    BONDCFES.FBR BONDCFES.FBCR BONDCFES.BCLR BONDCFES.FBSCR BONDCFES.BCOQ BONDCFES.FBCLR
    BONDCFES.FBRV BONDCFES.FBSR BONDCFES.FBSQ BONDCFES.FBFR BONDCFES.FBLR
    MMCFES.CPR MMCFES.CCD MMCFES.OR MMCFES.CRSR MMCFES.CIRS MMCFES.CIRSQ MMCFES.CIRSRC
  `),
)

/** What a day's deals and offers have made. */
const figuresOfDay = [
  ...words(`
    last_px px_change px_change_rate px_change_bp open_px high_px low_px amplitude wavg_px avg_px
    last_px_ytm open_px_ytm high_px_ytm low_px_ytm wavg_ytm business_amount business_balance
    business_count current_amount last_business_balance bs_type volume_piece vol_ratio min1_chgpct
    min3_chgpct min5_chgpct turnover_1mins turnover_3mins turnover_5mins
  `),
  'contributor name',
]

/** As servers clear it in the morning: a price of an earlier day is what the first deal will be compared with. */
function cleared(prices: Prices): Prices {
  const next: Prices = { ...prices, market_date: undefined, data_timestamp: undefined }
  for (const field of figuresOfDay) if (field in next) next[field] = NO_VALUE
  if (isPrice(prices.last_px)) {
    next.business_final_px = next.preclose_px = prices.last_px
    next.business_last_closedate = prices.market_date
  }
  return next
}

/**
 * Some servers leave a dealt quote as it is until its next deal, be it days later, and one side of it may be older than
 * the other. Nobody shows the date beside each figure: what is of an earlier day is cleared.
 */
export function ofPresentDay(quote: SnapshotRecord): SnapshotRecord {
  if (!dealt.has(quote.hq_type_code)) return quote
  const today = Math.max(dayOfType(quote.hq_type_code), quote.market_date ?? 0)
  const isFormer = ({ market_date = quote.market_date }: Prices) =>
    !!market_date && market_date < today
  const groups = quote.business_data_grp as (Prices | null)[] | undefined
  if (!isFormer(quote) && !groups?.some((group) => group && isFormer(group))) return quote
  const next = { ...quote }
  if (isFormer(quote))
    Object.assign(next, cleared(quote), { market_date: today, data_timestamp: 0 })
  if (groups)
    next.business_data_grp = groups.map((group) =>
      group && isFormer(group) ? cleared(group) : group,
    )
  return next
}
