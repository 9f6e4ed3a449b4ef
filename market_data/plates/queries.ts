import type { DataBrowserReply } from '@/contract/server'
import type { PlateInfo, SecurityInfo } from '@/contract/services/market'
import { queryInBody } from '../requests/quote'
import { type PlateRow, type SecurityRow, toPlateInfo, toSecurityInfo } from './records'

async function queryRows<Row>(ApiName: string, fields: object): Promise<Row[]> {
  const query = { ApiName, WriteType: 'json2' as const, Compress: 'false', ...fields }
  const reply = (await queryInBody(query)) as DataBrowserReply<Row>
  if (!reply.data) throw new Error(`The data browser has no answer for ${ApiName}`)
  return reply.data.rows
}

export async function queryPlates(api: string, fields: object): Promise<PlateInfo[]> {
  const rows = await queryRows<PlateRow>(api, fields)
  return rows.filter(({ hidden }) => !hidden).map(toPlateInfo)
}

export async function querySecurities(api: string, fields: object): Promise<SecurityInfo[]> {
  return (await queryRows<SecurityRow>(api, fields)).map(toSecurityInfo)
}
