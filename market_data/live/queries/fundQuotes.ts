/*
 * Turns fund keys into one kline request and its rows into quote-like records, which go to the
 * caller's `take` one by one. Each row bears its values under indicator numbers: `indicatorOf`
 * leads from a field's name to its number, and `checkField` handles each of these values before it
 * enters the record.
 */
import { splitKey } from '@/dictionaries/identity/securities'
import { words } from '@/dictionaries/words'
import type { Take } from '../delivery'
import { liveRequests } from '../requests'
import { checkField } from '../snapshot/checkFields'

const indicators = words(`
  32095 56332 30919 61962 61970 61954 61964 61968 61956 31501 61966 61952 61960 30947 56334 56336
  56330 56338 56328 61938 61958 30829 61940 61942
`).map(Number)

/** The fields of a quote by their indicators. */
const indicatorOf = {
  prod_name: '30829',
  last_px: '61938',
  px_change: '61940',
  px_change_rate: '61942',
}

/** Open-end funds have one price a day, which no quote server pushes: it is asked for once. */
export async function queryFundQuotes(keys: string[], take: Take) {
  const { code, data } = await liveRequests().getFundKline({
    Codes: keys.map((key) => [key, 0]),
    ApiName: 'CustomService',
    Indexs: indicators,
    WriteType: 'json2',
    Compress: 'false',
  })
  // The status is compared as a string; with anything but '200' the function ends quietly and
  // `take` is not called.
  if (code !== '200') return
  for (const row of data.rows) {
    const key = row.codes as string
    const { prod_code } = splitKey(key)
    const told = Object.entries(indicatorOf).map(([field, indicator]) => [
      field,
      checkField(field, row[indicator]),
    ])
    take(key, {
      prod_code_all: key,
      prod_code,
      display_prod_code: prod_code,
      ...Object.fromEntries(told),
      hq_type_code: 'OF',
    })
  }
}
