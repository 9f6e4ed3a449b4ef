/*
 * Asks the data browser for rows, drops those not to be listed and turns the rest into contract
 * records.
 */
import type { PlateInfo, SecurityInfo } from '@/contract/services/market'
import { queryRows } from '../requests/dataBrowser'
import { type PlateRow, type SecurityRow, hasCode, toPlateInfo, toSecurityInfo } from './records'

export async function queryPlates(api: string, fields: object): Promise<PlateInfo[]> {
  const rows = await queryRows<PlateRow>(api, fields)
  return rows.filter(({ hidden }) => !hidden).map(toPlateInfo)
}

export async function querySecurities(api: string, fields: object): Promise<SecurityInfo[]> {
  // Filtered first, since toSecurityInfo calls `replace` on codes that a damaged row may lack.
  return (await queryRows<SecurityRow>(api, fields)).filter(hasCode).map(toSecurityInfo)
}
