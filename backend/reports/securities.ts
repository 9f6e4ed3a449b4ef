import { nameInitials } from '@/dictionaries/identity/initials'
import { list, type Params } from '../http/call'
import type { Security } from '../market/security'
import type { QuoteSource } from '../quote/source'

/** The data vendor's numbers of the exchanges. */
const exchangeNumbers: Record<string, number> = {
  XSHG: 83,
  XSHE: 90,
  NEEQ: 18,
  'XHKG-M': 72,
  'XHKG-G': 72,
  'XHKG-I': 72,
  XNAS: 78,
  XNYS: 77,
  XASE: 76,
  CCFX: 20,
  XSGE: 10,
  XDCE: 13,
  XZCE: 15,
  XINE: 11,
  BONDCFES: 89,
  FXCFES: 650,
  RDNQ: 650,
}

/** The vendor's six-digit categories: first and second level, by the beginning of ours. */
const vendorCategories: [prefix: string, one: number, two: number][] = [
  ['501', 210000, 210001],
  ['502', 210000, 210001],
  ['504', 210000, 210002],
  ['505', 210000, 210002],
  ['516', 210000, 210016],
  ['5', 210000, 210008],
  ['2', 310000, 310001],
  ['3', 410000, 410001],
  ['630', 510000, 510001],
  ['640', 510000, 510004],
  ['6', 510000, 510003],
  ['7', 710000, 710001],
  ['8', 610000, 610001],
  ['4', 610000, 610002],
  ['', 110000, 110001],
]

export function vendorCategory({ category }: Security): [one: number, two: number] {
  const [, one, two] = vendorCategories.find(([prefix]) => String(category).startsWith(prefix))!
  return [one, two]
}

export const exchangeNumber = ({ market }: Security) => exchangeNumbers[market] ?? 99

/** The first of all readings: enough to find a name by its initials. */
export const initialsOf = (names: readonly string[]): string[] =>
  nameInitials(names).map((characters) =>
    characters
      .map(([initial = '']) => initial)
      .join('')
      .toUpperCase(),
  )

/** Who a security is to the vendor, who lists open-end funds apart from the market that estimates them. */
export function vendorIdentity({ code, market }: Security) {
  const hsexchangecode = market === 'QPLRVT' ? 'OF' : market
  return { hsexchangecode, hscode: `${code}.${hsexchangecode}` }
}

/** A security as the vendor's tables write it. */
export function securityRow(security: Security) {
  const { code, name, id, gilCode } = security
  const [secucategoryone, secucategorytwo] = vendorCategory(security)
  return {
    innercode: id,
    secucode: code,
    secuabbr: name,
    gilcode: gilCode,
    ...vendorIdentity(security),
    exchangecode: exchangeNumber(security),
    secucategoryone,
    secucategorytwo,
    chispelling: initialsOf([name])[0],
  }
}

/** Looks securities up by any of the three identities; what was never known is left out. */
export function mapSecurities({ market, listings }: QuoteSource, query: Params): object[] {
  const { universe } = market
  const ids = list(query, 'SecuId')
  const found = [
    ...ids.map((id) => universe.byId.get(id)),
    ...list(query, 'HSCode').map((key) => universe.find(key)),
    ...list(query, 'GilCodes').map((code) => universe.byGilCode.get(code)),
  ]
  const rows = found.flatMap((security) => (security ? [securityRow(security)] : []))
  listings?.keep(rows)
  const gone = ids.filter((id) => !universe.byId.has(id))
  return [...rows, ...gone.flatMap((id) => listings?.find(id) ?? [])]
}
