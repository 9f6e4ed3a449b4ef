/*
 * Turns a security and its records into the list of figures that the snapshot panel shows. The
 * security and its special marker choose the fields, the record is completed with derived ones,
 * and each field is then formatted or left as NO_TEXT. The list keeps its fields when there is no
 * record yet.
 */
import { quoteField } from '@/app_shell/utils/quoteFormats'
import type { SnapshotRecord, StockCodeKey } from '@/contract/security'
import { quotePanelFields } from '@/dictionaries/fields/panelFields'
import type { QuotePanelField } from '@/dictionaries/fields/panelSets'
import { NO_TEXT } from '@/dictionaries/format/fields'
import { marketCodeOf } from '@/dictionaries/identity/category'
import type { FlagWord } from '@/dictionaries/identity/specialMarker'
import type { Figure } from '../FigureGrid.vue'
import { basePrice, categoryOf, priceDecimals } from '../security'
import type { Companions } from './companions'
import { withDerivedFields } from './derivedFields'

/** Known also on a day without a quote. */
const fromElsewhere = new Set(['business_final_px', 'median_price', 'spread'])

export const fieldsOf = (security: StockCodeKey, record?: SnapshotRecord) =>
  quotePanelFields(security, record?.special_marker as FlagWord)

export const hasFundamentals = (fields: readonly QuotePanelField[]) =>
  fields.some(({ funcid }) => funcid)

const titleOf = ({ id }: QuotePanelField, security: StockCodeKey) => {
  if (id !== 'iopv') return undefined
  return marketCodeOf(security).endsWith('ETF') ? '盘中实时净值' : '昨日收盘净值'
}

export interface SnapshotSources {
  record?: SnapshotRecord
  companions: Companions
  fundamentals?: SnapshotRecord
}

/** All that the snapshot panel shows of a security. */
export function snapshotFigures(security: StockCodeKey, sources: SnapshotSources): Figure[] {
  const { record, fundamentals } = sources
  const fields = fieldsOf(security, record)
  const quote = record && withDerivedFields(record, security, sources.companions)
  const precision = priceDecimals(security, record)
  const base = basePrice(categoryOf(security), record)

  function valueOf({ id, funcid, singleLine, compareFields }: QuotePanelField) {
    // This comes first, so without a quote even fundamentals stay empty. With a timestamp of 0
    // only the fields named above go on to be formatted.
    if (!quote || (quote.data_timestamp === 0 && !fromElsewhere.has(id))) return { text: NO_TEXT }
    // Not fixed yet.
    if (id === 'special_close_px' && !quote[id]) return { text: NO_TEXT }
    // The terms of a contract stand as they are written.
    if (singleLine) return { text: String(fundamentals?.[id] ?? NO_TEXT) }
    // The fundamental value replaces whatever the quote has under the same id, even when it is
    // undefined.
    if (funcid) return quoteField(id, { ...quote, [id]: fundamentals?.[id] }, { precision })
    // A field may name another one to be compared with; otherwise the base price decides the
    // colour.
    const compared = compareFields ? Number(quote[compareFields]) : base
    return quoteField(id, quote, { precision, base: compared })
  }

  return fields.map((field) => ({
    name: field.name,
    title: titleOf(field, security),
    isWide: field.singleLine,
    ...valueOf(field),
  }))
}
