/*
 * Turns a live row of an index into the texts and colours that the ticker draws, using the same
 * cell rules for each field.
 */
import { cellColor, cellRules, cellText } from '@/components/quotes/shared/quoteCells'
import type { LiveRow } from '@/components/quotes/shared/quoteWriter'
import { handleValueSuffix, NO_TEXT } from '@/dictionaries/format/fields'
import { findStockCategory, marketCodeOf } from '@/dictionaries/identity/category'
import { Category } from '@/dictionaries/market/productClasses'

/**
 * Turnover has to stay last, because `figuresOf` leaves it out by cutting off the end.
 */
export const indexFields = ['last_px', 'px_change', 'px_change_rate', 'business_balance']

/** What the ticker writes behind an index's name. Global indices have no turnover. */
export function figuresOf(row: LiveRow) {
  const rules = cellRules(row)
  const isGlobal = findStockCategory(marketCodeOf(row)) === Category.GlobalIndex
  // -1 gives global indices the first three fields; undefined gives the others all four.
  return indexFields.slice(0, isGlobal ? -1 : undefined).map((field) => {
    const text = cellText(field, row[field], rules)
    return {
      field,
      text: text === NO_TEXT ? text : handleValueSuffix(field, text),
      color: cellColor(field, text, row, rules),
    }
  })
}
