/*
 * Reads and converts signal records for the lists: their formats, values, times, securities and
 * identities. The identity uses the same checked value that cells show, and the way to the quote
 * page turns rows into securities first.
 */
import { QUOTE } from '@/app_shell/functions/functionCodes'
import { openView } from '@/app_shell/jumps/jumps'
import { zuf } from '@/app_shell/zuf'
import type { StockCodeKey } from '@/contract/security'
import type { AnomalySignalRecord, SignalFormatEntry, SignalResult } from '@/contract/signals'
import { splitMarketCode } from '@/dictionaries/identity/category'
import { keyOf } from '@/dictionaries/identity/securities'
import { isFigure } from '@/dictionaries/market/values'

/** Formats by result key. */
export type FormatMapping = ReadonlyMap<number, SignalFormatEntry>

/**
 * If a key comes twice, the later format replaces the earlier one. A failed request rejects to the
 * caller.
 */
export async function loadFormats(): Promise<FormatMapping> {
  const { data } = await zuf.api.fin.quote.getFormatMapping()
  return new Map(data.anomaly_signal_format_grp.map((one) => [one.anomaly_signal_result_key, one]))
}

/**
 * A missing result and a value that is no figure both come out as undefined, so callers need one
 * check.
 */
export function valueOf(result?: SignalResult) {
  const value = result?.anomaly_signal_result_value
  return isFigure(value) ? value : undefined
}

/**
 * 93005 is padded to "093005" and becomes "09:30:05"; without the padding the pairs would be cut
 * wrongly.
 */
export const timeText = (time: number) =>
  String(time)
    .padStart(6, '0')
    .replace(/(..)(..)(..)/, '$1:$2:$3')

export const securityOf = ({
  prod_code,
  prod_name,
  hq_type_code,
}: AnomalySignalRecord): StockCodeKey => ({
  prod_code,
  prod_name,
  ...splitMarketCode(hq_type_code),
})

/** Signals have no number: what they say tells them apart. */
export const identityOf = (record: AnomalySignalRecord) =>
  [
    record.time,
    record.prod_code,
    record.hq_type_code,
    record.anomaly_signal_type,
    record.last_px,
    valueOf(record.anomaly_signal_result_grp?.[0]),
  ].join()

/** Opens the quote page of a signal, which then steps through the securities of the rows in sight. */
export function openQuote(
  record: AnomalySignalRecord,
  name: string,
  inSight: readonly AnomalySignalRecord[],
) {
  // A security with several signals in sight is listed once, at the place of its first row, since
  // a Map keeps the position of a key that is set again.
  const distinct = new Map(inSight.map(securityOf).map((security) => [keyOf(security), security]))
  const list = { name, items: [...distinct.values()] }
  return openView(QUOTE, { security: securityOf(record), list })
}
