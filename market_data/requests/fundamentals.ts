/*
 * Fetches fundamentals and hands them out as quote fields. Keys are first mapped to the data
 * service's codes, one query asks for the indicators of these codes, and each key then gets its
 * own record from the row of its code.
 */
import type { SnapshotRecord } from '@/contract/security'
import { fundamentals } from '@/dictionaries/fields/fundamentals'
import { splitKey } from '@/dictionaries/identity/securities'
import { checkField } from '../live/snapshot/checkFields'
import { codeTableModal } from '../plates/codeTable'
import { queryInBody } from './quote'

/**
 * The id as alias names the column, which is how recordOf finds it again.
 */
const indicators = fundamentals.map(([id]) => ({ Alias: String(id), Code: id }))

function recordOf(key: string, row: Record<string, unknown>) {
  const { prod_code, finance_mic } = splitKey(key)
  const record = { prod_code, hq_type_code: finance_mic }
  for (const [id, fields] of fundamentals) {
    // An indicator missing from the row leaves its fields out; one indicator may fill several.
    if (id in row)
      for (const field of fields) Object.assign(record, { [field]: checkField(field, row[id]) })
  }
  return record
}

/** Fundamentals of securities as quote fields, by key text. The deals and the offers of one bond have the same. */
export async function basicPanelSub(keys: string[]) {
  const mappings = await codeTableModal.getGilcodeByHscode(keys)
  if (!mappings?.length) return undefined
  const { data } = await queryInBody({
    GilCodes: [...new Set(mappings.map(({ gilcode }) => gilcode))],
    ApiName: 'DataBrowser',
    SectorNums: [],
    IndicatorExps: indicators,
    WriteType: 'json2',
    Compress: 'false',
  })
  const rows = new Map(data.rows.map((row) => [String(row.secucode), row]))
  const records: Record<string, SnapshotRecord> = {}
  // Goes by the mappings, not the rows, since several keys can share a code. A key without a row
  // gets no record.
  for (const { gilcode, hscode } of mappings) {
    const row = rows.get(gilcode)
    if (row) records[hscode] = recordOf(hscode, row)
  }
  return records
}
