/*
 * Picks, for each setting, between the value of the integrated screens and that of a security's
 * own page. The entries are functions that read the scope and the store at each call, so a caller
 * that renders or computes with them follows changes of both.
 */
import { useChartStore } from '@/app_shell/store/chart'
import type { StockCodeKey } from '@/contract/security'
import { IsBjConvertibleBond, IsFund, IsInterbankRate } from '@/dictionaries/market/recordTests'
import { Period } from './periods'

interface SettingsScope {
  security: StockCodeKey
  period: number
  /** Screens other than the page of a security share settings of their own. */
  isIntegrated: boolean
}

/** The user's settings that all charts share, as they hold for one security on one screen. */
export function useChartSettings(scope: () => SettingsScope) {
  const store = useChartStore()
  const choose = <T>(integrated: T, own: T) => (scope().isIntegrated ? integrated : own)

  return {
    flipKline: () => choose(store.flipCoordinatesKlineIntegrated, store.flipCoordinatesKline),
    // On the page of a security the day is never flipped and always has its average line, whatever
    // was chosen for the integrated screens.
    flipTrend: () => choose(store.flipCoordinatesTrendIntegrated, false),
    isDrawAverageLine: () => choose(store.isDrawAverageLineIntegrated, true),

    mainIndicator: () =>
      IsFund(scope().security)
        ? choose(store.mainIndexTypeFundIntegrated, store.mainIndexTypeFund)
        : choose(store.mainIndexTypeIntegrated, store.mainIndexType),
    showsMainIndicator() {
      const { security } = scope()
      if (IsFund(security))
        return choose(store.mainIndexFundShowIntegrated, store.mainIndexFundShow)
      // Interbank rates have a single switch for all screens.
      if (IsInterbankRate(security)) return store.mainIndexInterbankRateShow
      if (IsBjConvertibleBond(security)) return false
      return choose(store.mainIndexShowIntegrated, store.mainIndexShow)
    },

    // Only `Period.Ticks` has a split of its own; past ticks use that of the other periods.
    splitTypeTrend: () =>
      scope().period === Period.Ticks
        ? choose(store.splitTypeTickIntegrated, store.splitTypeTick)
        : choose(store.splitTypeIntegrated, store.splitTypeTrend),
    splitTypeGlobal: () =>
      choose(store.splitTypeGlobalForeignTickIntegrated, store.splitTypeGlobalForeignTick),
  }
}
