/*
 * Turns a security and its snapshot into the texts and colors of the last price, its change and
 * its rate. The category decides the path: money market rates and repos get a change in basis
 * points and no rate, currencies get a recalculated change, and the others show the change of
 * their record. Figures that can't be known end as a placeholder text, whereas a record from
 * before trading gives no line.
 */
import { quoteField } from '@/app_shell/utils/quoteFormats'
import { NO_VALUE, type SnapshotRecord, type StockCodeKey } from '@/contract/security'
import { type ColorClass, handleColor, NO_TEXT } from '@/dictionaries/format/fields'
import { handleDataPrecision } from '@/dictionaries/format/numbers'
import { isBeforeTrade } from '@/dictionaries/format/quoteField'
import { checkDataValidity } from '@/dictionaries/format/validity'
import { Category, isFx } from '@/dictionaries/market/productClasses'
import { movement } from '../fx/points'
import { basePrice, categoryOf, priceDecimals } from '../security'

interface Figure {
  text: string
  color?: ColorClass
}

export interface PriceLine {
  last: Figure
  change: Figure
  /** Interest rates have none. */
  rate?: Figure
}

const SHIBOR = 'CBSA'

/** Interest rates change by basis points. Shibor's change comes in them already. */
function rateLine(security: StockCodeKey, record: SnapshotRecord, precision: number): PriceLine {
  const isShibor = security.hq_type_code === SHIBOR
  const groups = record.business_data_grp as Partial<SnapshotRecord>[] | undefined
  // The group's figures replace those of the record itself; other money rates spread undefined,
  // which changes nothing.
  const own = isShibor || categoryOf(security) === Category.InterbankRepo ? groups?.[1] : undefined
  const quote = { ...record, ...own }
  const { last_px, px_change, business_final_px } = quote
  const isKnown = [last_px, px_change, business_final_px].every((value) =>
    checkDataValidity('last_px', value, security),
  )
  // One unknown figure is enough to drop the change, but the last price is still written, without
  // a base.
  if (!isKnown) {
    return { last: quoteField('last_px', quote, { precision }), change: { text: NO_TEXT } }
  }
  // A repo's -0.0312 becomes -3.12BP, while Shibor's 0.5 stays 0.5BP.
  const points = handleDataPrecision(Number(px_change) * (isShibor ? 1 : 100), 4)
  return {
    last: quoteField('last_px', quote, { precision, base: Number(last_px) - Number(px_change) }),
    change: { text: `${points}BP`, color: handleColor('px_change', points) },
  }
}

/** Currencies change by what is written of both prices. Without a deal before, nobody knows by how much. */
function withOwnChange(record: SnapshotRecord, base: number, decimals: number): SnapshotRecord {
  // A base of 0 means that there was no earlier deal; without this check the whole price of 7.1
  // would pass for the change.
  const isKnown = base && checkDataValidity('last_px', record.last_px, record)
  // Only the change is replaced when both prices are known; the rate stays as it came.
  return isKnown
    ? { ...record, px_change: movement(record.last_px!, base, decimals) }
    : { ...record, px_change: NO_VALUE, px_change_rate: NO_VALUE }
}

/**
 * A placeholder parses to NaN, which is not above 0, so it gets no sign, and falling figures bring
 * their own.
 */
const signed = (figure: Figure) =>
  parseFloat(figure.text) > 0 ? { ...figure, text: `+${figure.text}` } : figure

/** The last price with its change; nothing before a day's first trade. */
export function priceLine(security: StockCodeKey, record?: SnapshotRecord): PriceLine | undefined {
  // Only a timestamp of exactly 0 counts as no quote today; a record without one goes on.
  if (!record || record.data_timestamp === 0 || isBeforeTrade(record)) return undefined
  const precision = priceDecimals(security, record)
  const category = categoryOf(security)
  if (category === Category.MoneyRate || category === Category.InterbankRepo)
    return rateLine(security, record, precision)
  const base = basePrice(category, record)
  const quote = isFx(category) ? withOwnChange(record, base, precision) : record
  return {
    last: quoteField('last_px', quote, { precision, base }),
    change: quoteField('px_change', quote, { precision }),
    rate: signed(quoteField('px_change_rate', quote)),
  }
}
