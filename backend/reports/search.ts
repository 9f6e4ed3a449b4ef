import { bondIndex } from '@/dictionaries/codes/indices'
import { searchKeys } from '@/dictionaries/identity/searchKeys'
import { getMarketName, getMarketNameByCode } from '@/dictionaries/identity/marketNames'
import { hasFlag, SecurityFlag } from '@/dictionaries/identity/specialMarker'
import { keyOf as listedKeyOf } from '@/dictionaries/identity/securities'
import { list, number, text, type Params } from '../http/call'
import { isIndex, keyOf, type Security } from '../market/security'
import { isInSubList } from '../market/universe/families/stocks/stockIndices'
import type { QuoteSource } from '../quote/source'
import { fitOf } from './fit'
import { exchangeNumber, vendorCategory, vendorIdentity } from './securities'

interface Entry {
  security: Security
  code: string
  name: string
  spellings: string[]
  place: number
}

const known = new WeakMap<Security, Entry>()
/** By the edition of the market's lists. */
const indexes = new WeakMap<object, Entry[]>()

/** "CU" means copper, and so its main contract. */
const productOf = ({ code, marker }: Security) =>
  hasFlag(marker, SecurityFlag.MainContract) ? (code.match(/^[A-Z]+/) ?? []) : []

/** Hong Kong's codes are known without their zeros: "700". */
const shortCodeOf = ({ code, market }: Security) =>
  market.startsWith('XHKG') && code.startsWith('0') ? [code.replace(/^0+/, '')] : []

/** Markets that are listed once somebody looks into them: whatever was opened first, they keep their order. */
function placesOf({ families }: QuoteSource['market']['universe']): Map<string, number> {
  const places = new Map<string, number>()
  for (const [place, { market, lateMembers }] of families.entries())
    if (lateMembers && !places.has(market)) places.set(market, place)
  return places
}

/** Made with the first search: every security with its code, name and initials. What is new or renamed since is added. */
function entriesOf({ market: { universe } }: QuoteSource): Entry[] {
  const { all, edition } = universe
  let entries = indexes.get(edition)
  if (!entries) {
    const places = placesOf(universe)
    const unknown = all.filter((one) => known.get(one)?.name !== one.name.toUpperCase())
    const spellings = searchKeys(unknown.map(({ name }) => name))
    for (const [index, security] of unknown.entries()) {
      known.set(security, {
        security,
        code: security.code.toUpperCase(),
        name: security.name.toUpperCase(),
        spellings: [
          ...spellings[index]!.map((text) => text.toUpperCase()),
          ...productOf(security),
          ...shortCodeOf(security),
        ],
        place: places.get(security.market) ?? -1,
      })
    }
    indexes.set(edition, (entries = all.map((security) => known.get(security)!)))
  }
  return entries
}

function fit({ security, code, name, spellings }: Entry, word: string): number {
  // Copied from a list, a code brings its exchange along: "600519.SH".
  const written = word.includes('.') ? [security.gilCode, keyOf(security)] : spellings
  return fitOf([code, name, ...written], word)
}

/** Shares and indices are what most people look for. */
const weight = (security: Security) => (security.region >= 0 || isIndex(security) ? 0.5 : 0)

const ofBonds = new Set(bondIndex.flatMap(({ commonIndex = [] }) => commonIndex.map(listedKeyOf)))

/** What an index is made of. Most are kept as those of shares, and those of commodities as futures, to settle alike. */
const indexCategories: readonly [category: number, fits: (security: Security) => boolean][] = [
  [302, (one) => isInSubList(one.market, '基金指数')(one)],
  [303, (one) => isIndex(one) && (one.market === 'BONDCFES' || ofBonds.has(keyOf(one)))],
  [305, ({ market }) => market === 'CCI' || market === 'DRAQ-I'],
  [306, ({ market }) => market === 'GL-USDIND' || market === 'RDNQUSD'],
]

/** The category of Hong Kong's shares holds America's too. */
function categoryName(security: Security, market: string): string {
  const { category } = security
  if (category === 105) return getMarketNameByCode(market)
  const ofIndex = indexCategories.find(([, fits]) => fits(security))
  return getMarketName(ofIndex?.[0] ?? category, market)
}

function row(security: Security): string {
  const { name, code, gilCode, id } = security
  const { hscode, hsexchangecode } = vendorIdentity(security)
  const exchange = exchangeNumber(security)
  return [
    '-',
    name,
    code,
    gilCode,
    id,
    ...vendorCategory(security),
    exchange,
    hscode,
    hsexchangecode,
    categoryName(security, hsexchangecode),
  ].join(',')
}

/** Rows joined by ";", their fields by ",": so the search service writes them. */
export function searchSecurities(source: QuoteSource, params: Params) {
  const word = text(params, 'key').toUpperCase()
  const exchanges = new Set(list(params, 'secuMarket'))
  const categories = new Set(list(params, 'nSecuCategoryOne'))
  const found = word
    ? entriesOf(source)
        .map((entry) => ({ entry, rank: fit(entry, word) }))
        .filter(
          ({ entry: { security }, rank }) =>
            rank > 0 &&
            (!exchanges.size || exchanges.has(String(exchangeNumber(security)))) &&
            (!categories.size || categories.has(String(vendorCategory(security)[0]))),
        )
        .map(({ entry, rank }) => ({
          ...entry,
          rank: rank + weight(entry.security),
        }))
        .sort((a, b) => b.rank - a.rank || a.place - b.place || a.security.index - b.security.index)
        .slice(0, number(params, 'size', 200))
    : []
  return { code: '200', data: found.map(({ security }) => row(security)).join(';') }
}
