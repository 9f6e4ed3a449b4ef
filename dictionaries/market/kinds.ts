/*
 * Turns the market and type of a security into one SecurityKind. A code joined from both is tried
 * first against a short list of patterns; when none fits, its category number is looked up and
 * translated by a table. The answer is kept per market and type for as long as the module lives,
 * so patterns and category lookup run once for each pair.
 */
import type { StockCodeKey } from '@/contract/security'
import { findStockCategory } from '../identity/category'

/** What a security is to the screens: it decides its chart, panels and menus. */
export type SecurityKind =
  | 'share'
  | 'hongKongShare'
  | 'usShare'
  | 'warrant'
  | 'future'
  | 'futuresIndex'
  | 'spread'
  | 'option'
  | 'exchangeFund'
  | 'openFund'
  | 'exchangeBond'
  | 'exchangeRepo'
  | 'convertibleBond'
  | 'index'
  | 'plateIndex'
  | 'interbankFx'
  | 'internationalFx'
  | 'interbankGold'
  | 'interbankBondIndex'
  | 'interbankBond'
  | 'interbankRate'
  | 'interbankRepo'
  | 'interbankBondForward'
  | 'volatility'
  | 'unknown'

/**
 * Partial, so a number without a row reads as undefined and classify turns it into 'unknown'. A
 * new category needs a row here before its securities get a kind, unless a pattern below catches
 * them.
 */
const kindByCategory: Readonly<Partial<Record<number, SecurityKind>>> = {
  1010: 'share',
  1020: 'share',
  1030: 'hongKongShare',
  1040: 'warrant',
  1050: 'usShare',
  1060: 'share',
  2000: 'future',
  2010: 'futuresIndex',
  2020: 'futuresIndex',
  2050: 'spread',
  2060: 'spread',
  2070: 'futuresIndex',
  2080: 'future',
  3010: 'option',
  3020: 'option',
  4000: 'exchangeFund',
  4010: 'exchangeFund',
  4020: 'exchangeFund',
  4030: 'exchangeFund',
  5000: 'exchangeBond',
  5010: 'exchangeBond',
  5020: 'convertibleBond',
  5030: 'convertibleBond',
  6000: 'index',
  6010: 'index',
  6020: 'index',
  6030: 'plateIndex',
  6050: 'index',
  6060: 'index',
  6070: 'index',
  6080: 'index',
  6090: 'index',
  7000: 'interbankFx',
  7010: 'interbankFx',
  7020: 'interbankFx',
  7030: 'interbankFx',
  7040: 'internationalFx',
  7050: 'interbankFx',
  7060: 'interbankFx',
  7070: 'interbankFx',
  7080: 'interbankFx',
  8000: 'interbankBondIndex',
  8010: 'interbankBond',
  8020: 'interbankRate',
  8030: 'interbankRepo',
  8040: 'interbankBondForward',
  9000: 'openFund',
  13000: 'interbankGold',
  13010: 'interbankGold',
}

/** Market codes that say more than their category, or have none. The first row that fits decides. */
const kindByCode: readonly (readonly [RegExp, SecurityKind])[] = [
  [/^XSH[GE]\.DB?\.REPO$/, 'exchangeRepo'],
  [/^XSH[GE]\.DB?\.CCF$/, 'convertibleBond'],
  [/^OF(\.|$)/, 'openFund'],
  [/^XUDQ-I(\.|$)/, 'index'],
  [/^(XB)?(CM|CF|SW|FX)OPV(\.|$)/, 'volatility'],
  [/^MMCFES\.(CIV|CCFIV)$/, 'volatility'],
]

const kinds = new Map<string, SecurityKind>()

function classify(market: string, type: string): SecurityKind {
  // Without a type no dot is added: "OF" stays "OF", which is why several patterns end in (\.|$).
  const code = type ? `${market}.${type}` : market
  // Patterns go before the table, so XSHG.D.REPO and XSHG.DB.REPO become 'exchangeRepo' whatever
  // their category.
  const special = kindByCode.find(([pattern]) => pattern.test(code))
  if (special) return special[1]
  // A type that came after the tables were made counts as its market.
  const category = findStockCategory(code, findStockCategory(market, 0))
  return kindByCategory[category] ?? 'unknown'
}

/** The kind of a security, by its market and type. */
export function securityKind(security: Partial<StockCodeKey> = {}): SecurityKind {
  const { finance_mic: market = '', hq_type_code: type = '' } = security
  const key = `${market}.${type}`
  let kind = kinds.get(key)
  // Each kind is a non-empty text, 'unknown' included, so only a missing entry is falsy and
  // unknown pairs are kept too.
  if (!kind) kinds.set(key, (kind = classify(market, type)))
  return kind
}
