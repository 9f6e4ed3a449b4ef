import { liveRequests } from '../requests'
import { deliver } from '../wantedCodes'

/** Fundamentals change once a day: one query for each subscription. */
export async function queryFundamentals(keys: string[]) {
  const records = (await liveRequests().basicPanelSub(keys)) ?? {}
  for (const [key, record] of Object.entries(records)) deliver('subscribe_basic_panel', key, record)
}
