import { splitKey } from '@/dictionaries/identity/securities'
import { liveRequests } from '../requests'
import { deliver } from '../wantedCodes'

/** The net value traded through the links between markets: one query for each subscription. */
export async function queryCrossMarketValues(keys: string[]) {
  const snapshots = await liveRequests().sortCrossMarket({
    en_prod_code: keys.join(),
    sort_field_name: 'prod_code',
    fields: 'prod_code,hq_type_code,prod_name,cross_nettradevalue',
  })
  for (const { prod_code_all, hq_type_code, cross_nettradevalue } of snapshots) {
    const key = prod_code_all as string
    const record = { ...splitKey(key), hq_type_code, cross_nettradevalue }
    deliver('subscribe_cross_market', key, record)
  }
}
