/*
 * Finds the members of an index in one of two sources. The database thread first gives the row of
 * the index, and its `gilcode` decides whether there is a report to ask for. If there is none, the
 * thread answers the question itself, with the same key and sector.
 */
import { recordsIn } from '@/contract/kinds'
import type { DataBrowserReply } from '@/contract/server'
import { addressIn } from '@/contract/servers'
import type { CodeTableLookups, IndexMemberRow } from '@/contract/services/codeTable'
import { membersReport } from '@/dictionaries/codes/plates'
import { soundReport } from '@/dictionaries/requests/soundReport'
import { storedServers } from '../../../runtime/sites'
import { accessToken } from '../../user/heldSession'
import { askThread } from './askThread'
import { askSigned } from './signedQuestion'

async function readReport(question: object): Promise<IndexMemberRow[]> {
  const address = `${addressIn(storedServers(), 'Data') ?? ''}/report/query`
  const body = await askSigned(address, question, accessToken() ?? '')
  const reply = JSON.parse(new TextDecoder().decode(body)) as DataBrowserReply
  const { code, data } = soundReport(reply)
  // A report that is refused counts as one without members, not as an error.
  if (code !== '200') return []
  return recordsIn<Record<string, string>>(data.rows).map((row) => ({
    secuabbr: row.secuabbr!,
    gilcode: row.gilcode!,
    hsexchangecode: row.hssecumarket!,
    tradingcode: row.secucode!,
  }))
}

/** The large index families are in a report of the data browser, all others in the database. */
export async function findMembers(
  ...[key, sector]: Parameters<CodeTableLookups['GetIndexConstituentStock']>
) {
  // With a sector given there is no index to look up, so the report is chosen by an empty code.
  const [index] = key && !sector ? await askThread('GetSecurityByHsCode', [key]) : []
  const report = membersReport(index?.gilcode ?? '')
  return report ? readReport(report) : askThread('GetIndexConstituentStock', key, sector)
}
