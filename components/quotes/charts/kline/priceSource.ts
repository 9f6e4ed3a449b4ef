import type { useChartStore } from '@/app_shell/store/chart'
import { NO_VALUE, type SnapshotRecord, type StockCodeKey } from '@/contract/security'
import { marketCodeOf } from '@/dictionaries/identity/category'
import { changeFundFinance_mic, keyOf } from '@/dictionaries/identity/securities'
import { IsForeignCurrency } from '@/dictionaries/market/keyTests'
import {
  hasBidAndAsk,
  IsCfesRateChangeOptionVolatility,
  IsCfesRateUpDownOptionVolatility,
  IsFenicsForeignOptionVolatility,
  IsFenicsRateChangeOptionVolatility,
  IsFenicsRateUpDownOptionVolatility,
  IsForeignForward,
  IsFund,
  IsGlobalForeignCurrency,
  IsGoldForeign,
  IsGoldForeignForward,
  IsGoldForeignSwap,
  IsInterbankBond,
  IsInterbankBondForward,
  IsInterbankBondIndex,
  IsInterbankRepo,
} from '@/dictionaries/market/recordTests'

/** Which prices of a security a chart of bars shows, where there are several. */
export interface PriceSource {
  /** The code under which they come. */
  key: string
  /** The kind of business that they are of: asked for in history, and a group of every quote. */
  businessType?: number
}

type Choices = Pick<
  ReturnType<typeof useChartStore>,
  | 'foreignKlineSelected'
  | 'foreignKlineSelectedForFSRH'
  | 'goldForeignKlineSelected'
  | 'goldForeignKlineSelectedForGWRX'
  | 'foreignTickDataOptions'
  | 'goldForeignDataOptions'
>

const PARITY = '.CPR'

/** Deals come under ".T", offers under ".Q", central parities under ".CPR", fixings of gold under ".B". */
const endings: Readonly<Partial<Record<string, string>>> = {
  buyPrice: '.Q',
  sellPrice: '.Q',
  middlePrice: PARITY,
  basePrice: '.B',
}

/** A central parity has one value a day: its bars would be specks. */
export const isParity = ({ key }: PriceSource) => key.endsWith(`${PARITY}.FXCFES`)

function chosenSeries(security: StockCodeKey, choices: Choices) {
  const { hq_type_code: type } = security
  if (hasBidAndAsk(security))
    return {
      id: type === 'FSRH' ? choices.foreignKlineSelectedForFSRH : choices.foreignKlineSelected,
      options: choices.foreignTickDataOptions,
    }
  if (!IsGoldForeign(security)) return undefined
  const isSwap = IsGoldForeignSwap(security)
  return {
    id: isSwap ? choices.goldForeignKlineSelectedForGWRX : choices.goldForeignKlineSelected,
    options: choices.goldForeignDataOptions,
  }
}

const isShibor = (security: StockCodeKey) => marketCodeOf(security) === 'MMCFES.CBSA'
const withOneBusiness = [isShibor, IsInterbankRepo, IsForeignForward, IsGoldForeignForward]

const withSeveralVolatilities = [
  IsFenicsForeignOptionVolatility,
  IsFenicsRateChangeOptionVolatility,
  IsFenicsRateUpDownOptionVolatility,
]
const withChoice = [
  IsGlobalForeignCurrency,
  IsInterbankBond,
  IsInterbankBondForward,
  ...withSeveralVolatilities,
]

/** Volatilities whose last price is their strike, while their bars are those of the volatility. */
const withVolatilityField = [IsCfesRateChangeOptionVolatility, IsCfesRateUpDownOptionVolatility]

const BUYING = 2

/** `businessType` is what the screen asks for, if it may choose. International currencies are known by their bids. */
export function priceSourceOf(
  security: StockCodeKey,
  choices: Choices | undefined,
  businessType = IsGlobalForeignCurrency(security) ? BUYING : undefined,
): PriceSource {
  const series = choices && chosenSeries(security, choices)
  if (series) {
    const ending = endings[series.id]
    const { prod_code, finance_mic } = security
    return {
      key: `${ending ? prod_code.replace('.T', ending) : prod_code}.${finance_mic}`,
      businessType: series.options.find(({ id }) => id === series.id)?.businessType,
    }
  }
  const key = keyOf(security)
  if (withOneBusiness.some((test) => test(security))) return { key, businessType: 1 }
  return businessType && withChoice.some((test) => test(security)) ? { key, businessType } : { key }
}

/** A security as it is quoted: of an open-end fund only the estimates are, in a market of their own. */
export const quotedAs = (security: StockCodeKey): StockCodeKey => ({
  ...security,
  finance_mic: changeFundFinance_mic(security.finance_mic),
})

/** The code whose quotes go with the bars. */
export const quotedKey = (security: StockCodeKey, { key }: PriceSource) =>
  IsFund(security) ? keyOf(quotedAs(security)) : key

const isQuotedAllDay = [IsForeignCurrency, IsGlobalForeignCurrency, IsInterbankBondIndex]

/** A quote as if the chosen prices were its only ones. */
export function ownPrices(
  quote: SnapshotRecord,
  security: StockCodeKey,
  { businessType }: PriceSource,
): SnapshotRecord {
  // An estimate tells the market's date, but is no net value.
  if (IsFund(security)) return { ...quote, last_px: NO_VALUE }
  const groups = quote.business_data_grp as (Partial<SnapshotRecord> | null)[] | undefined
  const group = businessType === undefined ? undefined : groups?.[businessType]
  if (withVolatilityField.some((test) => test(security)))
    return { ...quote, last_px: Number(quote.volatility ?? NO_VALUE) }
  // A model may have no value at a strike, and another one's must not stand in.
  if (businessType && !group && withSeveralVolatilities.some((test) => test(security)))
    return { ...quote, last_px: NO_VALUE }
  const isAlwaysOpen = group || isQuotedAllDay.some((test) => test(security))
  return isAlwaysOpen ? { ...quote, ...group, trade_status: 'TRADE' } : quote
}
