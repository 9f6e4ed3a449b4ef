import type { SnapshotRecord } from '@/contract/security'
import { codeTableModal } from '../plates/codeTable'
import { fundamentals } from '@/dictionaries/fields/fundamentals'
import { queryInBody } from './quote'

const indicators = fundamentals.map(([id]) => ({ Alias: String(id), Code: id }))

/** Fundamentals of securities as quote fields, by key text. */
export async function basicPanelSub(keys: string[]) {
  const mappings = await codeTableModal.getGilcodeByHscode(keys)
  if (!mappings?.length) return undefined
  const keyOf = new Map(mappings.map(({ gilcode, hscode }) => [gilcode, hscode]))
  const { data } = await queryInBody({
    GilCodes: [...keyOf.keys()],
    ApiName: 'DataBrowser',
    SectorNums: [],
    IndicatorExps: indicators,
    WriteType: 'json2',
    Compress: 'false',
  })
  const records: Record<string, SnapshotRecord> = {}
  for (const row of data.rows) {
    const key = keyOf.get(String(row.secucode))
    if (!key) continue
    const dot = key.lastIndexOf('.')
    const record = { prod_code: key.slice(0, dot), hq_type_code: key.slice(dot + 1) }
    for (const [id, fields] of fundamentals) {
      if (id in row) for (const field of fields) Object.assign(record, { [field]: row[id] })
    }
    records[key] = record
  }
  return records
}
