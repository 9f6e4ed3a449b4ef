import type { SnapshotFieldInfo } from '../fields/snapshot'
import { words } from '../words'

type Fields = ReadonlyMap<string, SnapshotFieldInfo>

/** The fields that the library knows: each alone, or as "first..last" in the order of the host's table. */
const known = words(`
  prod_name..four_month_mean_value preclose_px preclose_px_ytm up_px..static_buy_price
  down_px..static_sell_price open_px..last_px_sell px_change px_change_rate premium min5_chgpct
  entrust_rate turnover_ratio amplitude current_amount..volume_piece business_amount buy_size
  sell_size static_buy_size static_sell_size business_balance total_shares..last_business_balance
  BusinessAmountAfterMarket..amount_delta BusinessBalanceAfterMarket..sell_volume_piece wavg_px
  buy_price sell_price px_buy_one..special_close_px vol_ratio entrust_diff
  total_offerqty..ttm_pe_rate business_amount_in business_amount_out settlement member_count
  rise_count fall_count bid_offer_business..AnnualizedReturn
  totaloperatingrevenueratio..upperlimitofcashsubsratio last_net_price business_final_px_buy
  business_final_px_sell px_change_buy px_change_buy_market px_change_rate_buy
  px_change_bp..mean_px_change jq_open_px open_px_ytm..last_px_ytm
`)

const uncoloured = { valueBrushType: undefined }
const unrounded = { precision: undefined }

/** Undefined takes an attribute away. */
const differences: Record<string, Partial<SnapshotFieldInfo>> = {
  w52_high_px: uncoloured,
  w52_low_px: uncoloured,
  buy_size: { valueBrushType: '2' },
  sell_size: { valueBrushType: '3' },
  buy_volume_piece: uncoloured,
  sell_volume_piece: uncoloured,
  dyn_pb_rate: unrounded,
  ttm_pe_rate: unrounded,
  mean_px_change: unrounded,
  settlement: { ...uncoloured, base: undefined },
}

export function librarySnapshot(host: Fields): Fields {
  const names = [...host.keys()]
  const kept = new Set(
    known.flatMap((range) => {
      const [first = '', last = first] = range.split('..')
      return names.slice(names.indexOf(first), names.indexOf(last) + 1)
    }),
  )
  return new Map(
    Array.from(kept, (field) => {
      const attributes = Object.entries({ ...host.get(field), ...differences[field] })
      const given = attributes.filter(([, value]) => value !== undefined)
      return [field, Object.fromEntries(given) as object as SnapshotFieldInfo]
    }),
  )
}
