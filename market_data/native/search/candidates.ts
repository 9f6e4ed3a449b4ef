import type { MarketProduct } from '@/contract/services/fin'
import { getMarketNameByCode } from '@/dictionaries/identity/marketNames'
import { withOwnMarket } from '@/dictionaries/identity/securities'
import { words } from '@/dictionaries/words'
import { marketRank } from './marketOrder'
import type { ShortcutRecord } from './messages'

/** A record with all that a search would otherwise work out anew. */
export interface Candidate {
  record: (MarketProduct | ShortcutRecord) & { jp: string[] }
  label: string
  rank: number
  /** The code as a number; NaN where it is none. */
  number: number
}

/** Markets whose names may end in how they are listed, as in "小米集团-W". */
const handleSuffix = new Set(
  words(`
    XSHE.ESA.SMSE XSHE.ESA.GEM XSHG.ESA.M XSHG.KSH XSHG.ESB XSHE.ESB XHKG-M.NS XHKG-M.ES XHKG-G.ES
    XHKG-N.ES
  `),
)
const listingSuffix = /[a-z\d\u4e00-\u9fff]-[a-z]+$/i

const FULL_WIDTH_OFFSET = 0xfee0

/** Lower case, in ordinary letters. */
export const plainLetters = (text: string) =>
  text
    .toLowerCase()
    .replace(/[\uff01-\uff5e]/g, (wide) =>
      String.fromCharCode(wide.charCodeAt(0) - FULL_WIDTH_OFFSET),
    )
    .replaceAll('\u3000', ' ')

const withoutBlanks = (text: string) => text.replace(/\s/g, '')

/** Products come by the hundred thousand, their types by the hundred. */
const markets = new Map<string, Pick<Candidate, 'label' | 'rank'>>()

/** What the short names of markets leave out, or take for something else. The first row that fits decides. */
const ownLabels: readonly [RegExp, string][] = [
  [/^NEEQ\.LXJJ/, '北证'],
  [/^OF\.|^XSH[GE]\.CB\.RET/, '基金'],
  [/^BONDCFES\.|^XSH[GE]\.DB?\./, '债券'],
  [/^(FXCFES|RDNQ)\./, '外汇'],
  [/^(MMCFES|GLMM)\./, '利率'],
  [/^AUCFES\./, '现货'],
  [/^(GL-|CSI|CNI|CCI|VEPU|DRAQ-I|RDNQUSD)/, '指数'],
  [/^([A-Z]+-O|XSZO|XBMM|XB..OPV)\./, '期权'],
  [/^(XGFE|SHGE|X[DZ]CC|XLME|XCEC|XNYM|CMES|XCBT|ICE[UE]|TQRM-...)\./, '期货'],
]

function marketOf(code: string) {
  if (!markets.has(code)) {
    const own = ownLabels.find(([pattern]) => pattern.test(code))
    const label = own?.[1] ?? getMarketNameByCode(code)
    markets.set(code, { label, rank: marketRank(code) })
  }
  return markets.get(code)!
}

export function productCandidate(listed: MarketProduct): Candidate {
  const product = withOwnMarket(listed)
  const marketCode = `${product.finance_mic}.${product.hq_type_code}`
  const hasSuffix = handleSuffix.has(marketCode) && listingSuffix.test(product.prod_name)
  const jp = (product.jp ?? []).map((initials) =>
    withoutBlanks(plainLetters(hasSuffix ? initials.split('-', 1)[0]! : initials)),
  )
  const record = Object.assign({}, product, { jp, prod_name: withoutBlanks(product.prod_name) })
  const { label, rank } = marketOf(marketCode)
  return { record, label, rank, number: Number(product.prod_code) }
}

export const shortcutCandidate = (shortcut: ShortcutRecord): Candidate => ({
  record: { ...shortcut, jp: shortcut.jp ?? [] },
  label: '快捷键',
  rank: marketRank('shortcuts'),
  number: Number(shortcut.prod_code),
})
