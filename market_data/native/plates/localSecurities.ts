/*
 * Looks up securities in the code-table database and lists the members of an index. Each query
 * takes its source from localSecuritySource, and the rows become securities in securityOfRow.
 * Members come from a report or from the database, and are sorted only after both paths have met.
 */
import { ifInitDbCodeTable } from '@/app_shell/flags'
import { zuf } from '@/app_shell/zuf'
import type { SecurityTableRow } from '@/contract/services/codeTable'
import { hkIndexPlateId, membersReport } from '@/dictionaries/codes/plates'
import { changeFundFinance_mic, splitKey } from '@/dictionaries/identity/securities'
import type { CodeTableModal } from '../../plates/codeTable'
import { fromReport } from '../../plates/indexConstituents'
import { toGilcodeMapping } from '../../plates/records'
import { securityOfRow, sortedByCode } from './localRecords'

/**
 * Throws at once, but its callers are async, so whoever asks sees a rejected promise.
 */
function localSecuritySource() {
  if (!ifInitDbCodeTable) throw new Error('This build has no code-table database')
  return zuf.api.pluginFin.codeTableQueries
}

/** The table lists an open-end fund under its quote market. */
function tableKeyOf(key: string) {
  const { prod_code, finance_mic } = splitKey(key)
  return `${prod_code}.${changeFundFinance_mic(finance_mic)}`
}

async function getSecurityByHsCode(keys: string | string[]) {
  const rows = await localSecuritySource().GetSecurityByHsCode([keys].flat().map(tableKeyOf))
  return rows.map(securityOfRow)
}

/** The large index families are in a report of the data browser, all others in the database. */
async function constituentsOf(key: string) {
  const sector = hkIndexPlateId[key]
  // A key with a sector number skips this lookup. For the others the gilcode is needed, because
  // membersReport goes by it. An index that the table does not know has no report either and falls
  // through to the database, with no sector.
  const [index] = sector ? [] : await getSecurityByHsCode(key)
  const report = index && membersReport(index.gilcode)
  if (report) return fromReport(report)
  const rows = await localSecuritySource().GetIndexConstituentStock(key, sector)
  return (rows as SecurityTableRow[]).map(securityOfRow)
}

/** Who a security is, from the code-table database. */
export const localSecurities = {
  getSecurityBySecuid: async (ids) =>
    (await localSecuritySource().GetSecurityById([ids].flat())).map(securityOfRow),
  getSecurityByHsCode,
  getSecurityByGilCode: async (codes) =>
    (await localSecuritySource().GetSecurityByGilCode([codes].flat())).map(securityOfRow),
  // One entry for each row found, not for each key, so answers cannot be matched to keys by
  // position.
  getGilcodeByHscode: async (keys) => (await getSecurityByHsCode(keys)).map(toGilcodeMapping),
  async getProductListByCode(key, filter: unknown[] = []) {
    // Entries that are not texts are dropped before the query.
    const leftOut = filter.filter((market) => typeof market === 'string')
    const rows = await localSecuritySource().GetSecurityByLikeTradingCode(key, leftOut)
    return rows.map(securityOfRow)
  },
  getIndexConstituentStock: async (key) => sortedByCode(await constituentsOf(key)),
} satisfies Partial<CodeTableModal>
