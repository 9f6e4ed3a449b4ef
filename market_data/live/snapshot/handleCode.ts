/*
 * Splits a security key into code and market; a market outside the small suffix table passes
 * through unchanged.
 */
import { splitKey } from '@/dictionaries/identity/securities'

const oldSuffixes: Readonly<Record<string, string>> = { SS: 'XSHG', SZ: 'XSHE' }

/** "600000.SS" → ["600000", "XSHG"] */
export function handleCode(key: string): [code: string, market: string] {
  const { prod_code, finance_mic } = splitKey(key)
  return [prod_code, oldSuffixes[finance_mic] ?? finance_mic]
}
