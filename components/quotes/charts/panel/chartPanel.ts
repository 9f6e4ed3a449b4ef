import type { StockCodeKey } from '@/contract/security'
import { Feature } from '@/dictionaries/features'
import { formatProdName } from '@/dictionaries/identity/display'
import { IsForeignCurrency } from '@/dictionaries/market/keyTests'
import {
  IsCCICCCCI,
  IsCCICITICS,
  IsForeignBond,
  IsFund,
  IsGlobalForeignCurrency,
  IsInterbankRate,
  IsInterbankRepo,
  IsInterbankRMBI,
} from '@/dictionaries/market/recordTests'
import { Period } from '../hub/periods'
import type { Figure, TitleValues } from './titleValues'

export interface ChartTab {
  name: string
  /** A period of the hub. */
  type: number
  /** False for a tab that needs no strip. */
  show?: boolean
}

/** A `chartTitle` stands in place of the name and of all that would be added to it. */
export type ChartedSecurity = StockCodeKey & { chartTitle?: string }

export const minutesTab: ChartTab = { name: '分时图', type: Period.Minutes }
export const ticksTab: ChartTab = { name: 'Tick图', type: Period.Ticks }
export const barsTab: ChartTab = { name: 'K线图', type: Period.Day }

export function defaultTabsOf(security: StockCodeKey): ChartTab[] {
  const hasTicks =
    IsForeignCurrency(security) || IsForeignBond(security) || IsInterbankRepo(security)
  return [hasTicks ? ticksTab : minutesTab, barsTab]
}

/** What is fixed once a day has no course within it. */
export const isFixedDaily = (security: StockCodeKey) =>
  IsInterbankRMBI(security) || IsInterbankRate(security)

export function titleOf(security: ChartedSecurity, period: number) {
  if (security.chartTitle) return security.chartTitle
  const name = formatProdName(security)
  if (IsGlobalForeignCurrency(security)) return `${name} 买价`
  return IsFund(security) && period < 0 ? `${name} 实时估值` : name
}

export interface Shown {
  security: StockCodeKey
  period: number
  featureType: number
  showsChange: boolean
  /** The chart has told of a bar or minute. */
  hasRecord: boolean
}

/** The figures after the title, in their order. */
export function figuresOf(
  values: TitleValues,
  { security, period, featureType, showsChange, hasRecord }: Shown,
): Figure[] {
  const changes = [values.changeRate ?? [], values.change].flat()
  // Cross rates are worked out, and have no side of their own.
  if (IsGlobalForeignCurrency(security) && period < 0 && featureType !== Feature.CrossRates)
    return hasRecord ? [values.buyPrice, ...changes] : []
  if (period === Period.Minutes && (IsCCICITICS(security) || IsCCICCCCI(security))) return []
  return showsChange ? [values.price, ...changes] : [values.price]
}
