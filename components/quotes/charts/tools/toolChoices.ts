/*
 * Builds the dropdowns that belong to a security's bars. `toolChoicesOf` tests the security for
 * each possible dropdown and keeps those that apply, in a fixed order. Each one names the store
 * setting it changes and lists its options, partly fixed here and partly taken from the store. The
 * store is only read.
 */
import type { useChartStore } from '@/app_shell/store/chart'
import type { StockCodeKey } from '@/contract/security'
import { IsFutures } from '@/dictionaries/market/keyTests'
import * as is from '@/dictionaries/market/recordTests'
import { anyOf, isGold } from '../menus/classes'

type Store = ReturnType<typeof useChartStore>
type Option = { name: string; value: string | number }

/** A dropdown above the bars, for one of the settings that all charts share. */
export interface ToolChoice {
  /**
   * Typed by the store's own `change`, so a name that the store does not accept fails to compile.
   */
  setting: Parameters<Store['change']>[0]
  list: Option[]
  /** The choices go into the usage records. */
  isReported?: boolean
}

const options = (values: Record<string, number>): Option[] =>
  Object.entries(values).map(([name, value]) => ({ name, value }))
const series = (list: readonly { id: string; name: string }[]): Option[] =>
  list.map(({ id, name }) => ({ name, value: id }))

/**
 * One match is enough to leave out the dropdown for price adjustment.
 */
const isNeverAdjusted = anyOf(
  is.IsGlobalForeignCurrency,
  is.IsInterbankRate,
  is.IsInterbankRepo,
  is.IsInterbankRMBI,
  IsFutures,
  is.IsCustomIndex,
  isGold,
  is.IsCSIDayEndIndex,
)

/**
 * This type has a setting of its own, because its list has an option that the others lack. The
 * middle price goes in second place, and `toSpliced` works on a copy, so the shared list stays as
 * it is.
 */
function currencySeries({ hq_type_code }: StockCodeKey, store: Store): ToolChoice {
  const list = series(store.foreignTickDataOptions)
  if (hq_type_code !== 'FSRH') return { setting: 'foreignKlineSelected', list }
  const middle = { name: '中间价', value: 'middlePrice' }
  return { setting: 'foreignKlineSelectedForFSRH', list: list.toSpliced(1, 0, middle) }
}

/** A swap has no fixing. */
function goldSeries(security: StockCodeKey, store: Store): ToolChoice {
  // The swap's list drops its second entry by position, so this depends on the order of the
  // store's options.
  const list = series(store.goldForeignDataOptions)
  return is.IsGoldForeignSwap(security)
    ? { setting: 'goldForeignKlineSelectedForGWRX', list: list.toSpliced(1, 1) }
    : { setting: 'goldForeignKlineSelected', list }
}

/** What can be chosen for the bars of a security, from left to right. */
export function toolChoicesOf(security: StockCodeKey, store: Store): ToolChoice[] {
  const isGlobal = is.IsGlobalForeignCurrency(security)
  // A dropdown that does not apply leaves `false` in its place, which the filter at the end
  // removes without changing the order.
  const choices: (ToolChoice | false)[] = [
    isGlobal && {
      setting: 'globalForeignKlineTimezone',
      list: store.globalForeignKlineTimezoneOptions,
    },
    isGlobal && {
      setting: 'globalForeignKlineDataOptions',
      list: options({ 买价: 2, 卖价: 3, 中间价: 1 }),
      isReported: true,
    },
    is.hasBidAndAsk(security) && currencySeries(security, store),
    is.IsGoldForeign(security) && goldSeries(security, store),
    !isNeverAdjusted(security) && {
      setting: is.IsFund(security) ? 'fundRight' : 'klineRight',
      list: options({ 前复权: 1, 后复权: 2, 不复权: 0 }),
      isReported: true,
    },
  ]
  return choices.filter((choice) => choice !== false)
}
