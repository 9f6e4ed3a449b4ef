import { isFuture, type Security } from '../market/security'

/** What is not counted in tons, by the beginning of its market and code. */
const units: [RegExp, string][] = [
  [/^CCFX I/, '元/点'],
  [/^CCFX T/, '张/手'],
  [/^(XSGE|SHGE) M?AU/, '克/手'],
  [/^(XSGE|SHGE) AG/, '千克/手'],
  [/^XINE SC/, '桶/手'],
  [/^XDCE BB/, '张/手'],
  [/^XDCE FB/, '立方米/手'],
  [/^(XSGE|XINE|XDCE|XZCE|XGFE|XLME) /, '吨/手'],
]

/** How much one contract is of: "1000克/手". */
export function lotOf(security: Security): string | null {
  const { market, code, kind } = security
  if (!isFuture(security)) return null
  const unit = units.find(([pattern]) => pattern.test(`${market} ${code}`))?.[1] ?? '/手'
  return kind.multiplier + unit
}
