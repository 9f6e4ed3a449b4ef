import { beijingNow } from '@/dictionaries/time/dates'
import { captioned } from '@/dictionaries/words'
import { creditClasses, rateClasses } from '@/dictionaries/market/bondClasses'

export interface Option {
  name: string
  value: string | number
}

type ListKey =
  | 'SecuMarkets'
  | 'BondType'
  | 'TermType'
  | 'SubjectRating'
  | 'DebtRating'
  | 'EnterpriseType'
  | 'CreditEnhancement'
  | 'Clause'
  | 'ParValue'
  | 'Industry'
  | 'Region'

export type SelectorKey = ListKey | 'CityInvestment'

export interface Selector {
  key: SelectorKey
  name: string
  /** The selector's name in usage events. */
  reported: string
  options: readonly Option[]
  /** The query that lists the options. */
  query?: string
}

/** Years of issue as they are stored. */
interface IssueYears {
  /** All years from the first to the last. */
  Time?: number[]
  /** The year in which they were set: if they reach from the first year to it, they go on with the calendar. */
  timeSetIn?: number
}

/** A filter as it is stored. `CityInvestment` has its values joined by ",". */
export type SearchData = Partial<Record<ListKey, Option['value'][]>> &
  IssueYears & { CityInvestment?: string }

/** A filter as the search takes it. */
export type BondSearchParams = Partial<Record<SelectorKey, Option['value'][]>> & { Time: number[] }

const [SHANGHAI, SHENZHEN] = [83, 90]
const BOTH_VENUES = [SHENZHEN, SHANGHAI]

const named = (names: Record<string, string>): Option[] =>
  Object.entries(names).map(([value, name]) => ({ name, value }))

const options = (text: string): Option[] =>
  captioned(text).map(({ id, caption = id }) => ({ name: caption, value: id }))

const selector = (key: SelectorKey, name: string, reported: string, given: Option[] | string) =>
  typeof given === 'string'
    ? { key, name, reported, options: [], query: `FT.Bondamentals.Bond.${given}` }
    : { key, name, reported, options: given }

/** In the order of the panel. */
// prettier-ignore
const selectors: Selector[] = [
  selector('SecuMarkets', '上市场所', 'listing_place', [{ name: '上海', value: SHANGHAI }, { name: '深圳', value: SHENZHEN }]),
  selector('BondType', '债券类型', 'bond_type', named({ QBLL: '全部利率', ...rateClasses, QBXY: '全部信用', ...creditClasses })),
  selector('CityInvestment', '城投/产业', 'city_investment_or_Industrial', options('CTZ=城投债 CYZ=产业债')),
  selector('TermType', '剩余期限', 'remaining_term', named({
    L3M: '<3M', L6M: '3-6M', L9M: '6-9M', L12M: '9-12M', L3Y: '1-3Y', L5Y: '3-5Y', L7Y: '5-7Y', L10Y: '7-10Y', G10Y: '>=10Y',
  })),
  selector('SubjectRating', '主体评级', 'subject_rating', options('AAA GAA=AA+ AA OTHER=其他')),
  selector('DebtRating', '债券评级', 'bond_rating', options('AAA GAA=AA+ AA LAA=AA- OTHER=其他')),
  selector('EnterpriseType', '公司属性', 'company_type', options('YQ=央企 DFQ=地方企 MQ=民企 WZ=外资 OTHER=其他')),
  selector('CreditEnhancement', '增信类型', 'credit_type', options('DYZ=抵押债 DBR=担保人 WDB=无担保')),
  selector('Clause', '特殊条款', 'special_terms', options('YXZ=永续债 HS=回售 SH=赎回 KDH=可调换 BHQ=不含权')),
  selector('ParValue', '票面利率', 'coupon_rate', options('GX=固息 SHIBOR DEPO OTHER=其他')),
  selector('Industry', '所属行业', 'industry', 'Industry'),
  selector('Region', '所属地区', 'region', 'Region'),
]

/** The interbank market is one venue. */
export const selectorsOf = (isCFETS: boolean) => selectors.slice(isCFETS ? 1 : 0)

export const FIRST_YEAR = 1980
export const thisYear = () => beijingNow().getFullYear()

const yearsBetween = (start: number, end: number) =>
  Array.from({ length: end - start + 1 }, (_, passed) => start + passed)

export const issuedBetween = (start: number, end: number): IssueYears => ({
  Time: yearsBetween(start, end),
  timeSetIn: thisYear(),
})

/** Until 2026, filters were stored without the year. */
export function yearsOf({ Time, timeSetIn = 2026 }: IssueYears): [start: number, end: number] {
  const [start = FIRST_YEAR, end = timeSetIn] = [Time?.[0], Time?.at(-1)]
  const isOpen = start === FIRST_YEAR && end === timeSetIn
  return [start, isOpen ? thisYear() : end]
}

/** Listing venues were stored as texts too. */
export function valuesOf(data: SearchData, key: SelectorKey): Option['value'][] {
  if (key === 'CityInvestment') return (data[key] ?? '').split(',').filter(Boolean)
  const values = data[key] ?? []
  return key === 'SecuMarkets' ? values.map(Number) : values
}

export const withValues = (
  data: SearchData,
  key: SelectorKey,
  values: Option['value'][],
): SearchData => ({ ...data, [key]: key === 'CityInvestment' ? values.join() : values })

/** Nothing is chosen, and every year counts. */
const clearedFilter = () =>
  selectors.reduce<SearchData>(
    (data, { key }) => withValues(data, key, []),
    issuedBetween(FIRST_YEAR, thisYear()),
  )

export const allBondsFilter = (): SearchData => ({ ...clearedFilter(), SecuMarkets: BOTH_VENUES })

/** No listing venue stands for both. */
export function paramsOf(data: SearchData, isCFETS: boolean): BondSearchParams {
  const params: BondSearchParams = { Time: yearsBetween(...yearsOf(data)) }
  for (const { key } of selectorsOf(isCFETS)) params[key] = valuesOf(data, key)
  if (params.SecuMarkets?.length === 0) params.SecuMarkets = BOTH_VENUES
  return params
}

export function recordOf(data: SearchData, isCFETS: boolean): SearchData {
  const { CityInvestment = [], ...lists } = paramsOf(data, isCFETS)
  return { ...lists, ...issuedBetween(...yearsOf(data)), CityInvestment: CityInvestment.join() }
}

/** A filter in the words of its panel, for usage events. */
export function captionsOf(data: SearchData, shown: readonly Selector[]) {
  const captions = shown.map(({ key, reported, options }) => {
    const values = valuesOf(data, key)
    const names = options.flatMap(({ name, value }) => (values.includes(value) ? name : []))
    return [reported, names.join() || (key === 'SecuMarkets' ? '' : '无')]
  })
  return { ...Object.fromEntries(captions), issue_year: yearsOf(data).join() } as object
}
