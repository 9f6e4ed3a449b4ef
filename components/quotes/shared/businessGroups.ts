import { NO_VALUE, type FieldValue, type SnapshotRecord } from '@/contract/security'

type Quote = Partial<SnapshotRecord>

/**
 * The prices of one kind of business within a quote, such as 2 for the bid and 3 for the offer. Without a number they
 * are the quote's own.
 */
export function groupOf(quote: Quote | undefined, group?: number): Quote | undefined {
  if (group === undefined) return quote
  return (quote?.business_data_grp as (Quote | null)[] | undefined)?.[group] ?? undefined
}

/** A field of such a group; nothing where it has no value, however the server says so. */
export function groupValue<Value extends FieldValue = number>(
  quote: Quote | undefined,
  group: number | undefined,
  field = 'last_px',
): Value | undefined {
  const value = groupOf(quote, group)?.[field]
  return value === NO_VALUE || value === null || value === '' ? undefined : (value as Value)
}
