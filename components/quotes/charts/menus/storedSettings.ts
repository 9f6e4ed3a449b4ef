/*
 * Finds the name under which the chart store keeps a setting that was chosen in a menu. Tables by
 * kind of chart hold a pair of names for a setting, one for QuotePage and one for the other
 * screens, and storedNameOf picks between them. It returns undefined when the choice has no place
 * in the store, be it for the screen, the kind or the setting.
 */
import type { useChartStore } from '@/app_shell/store/chart'
import { Feature } from '@/dictionaries/features'
import { hasOwnPeriod, Period } from '../hub/periods'
import type { ChartKind } from '../hub/types'
import type { MenuSettings, MenuSituation } from './types'

/**
 * Taken from the store's own change function, so a name that it does not accept fails to compile.
 */
type StoredName = Parameters<ReturnType<typeof useChartStore>['change']>[0]
/** Where a security's page and all other screens store a setting. Without a name the chart itself keeps it. */
type Names = readonly [own: StoredName | undefined, integrated: StoredName]
type Table = Readonly<Partial<Record<keyof MenuSettings, Names>>>

const everywhere = (name: StoredName): Names => [name, name]

const bars: Table = {
  period: [undefined, 'periodKlineIntegrated'],
  right: everywhere('klineRight'),
  gapAmount: everywhere('gapAmount'),
  drawType: everywhere('drawType'),
  mainIndexType: ['mainIndexType', 'mainIndexTypeIntegrated'],
  showsMainIndex: ['mainIndexShow', 'mainIndexShowIntegrated'],
  isFlipped: ['flipCoordinatesKline', 'flipCoordinatesKlineIntegrated'],
}
const minutes: Table = {
  splitType: ['splitTypeTrend', 'splitTypeIntegrated'],
  isFlipped: [undefined, 'flipCoordinatesTrendIntegrated'],
  drawsAverage: [undefined, 'isDrawAverageLineIntegrated'],
}
/**
 * Ticks keep their axis apart from that of minutes but share the names for flipping and the
 * average line.
 */
const trades: Table = { ...minutes, splitType: ['splitTypeTick', 'splitTypeTickIntegrated'] }
const globalTicks: Table = {
  splitType: ['splitTypeGlobalForeignTick', 'splitTypeGlobalForeignTickIntegrated'],
}
const foreignTicks: Table = { splitType: everywhere('splitTypeForeignTick') }

/**
 * Settings without a row, such as windowCount or a bond's measure, have no stored name on any
 * screen.
 */
const tables: Readonly<Partial<Record<ChartKind, Table>>> = {
  KLINE: bars,
  FUND: {
    ...bars,
    right: everywhere('fundRight'),
    mainIndexType: ['mainIndexTypeFund', 'mainIndexTypeFundIntegrated'],
    showsMainIndex: ['mainIndexFundShow', 'mainIndexFundShowIntegrated'],
  },
  // Rates read this one setting on every screen.
  INTERBANKRATE: { ...bars, showsMainIndex: everywhere('mainIndexInterbankRateShow') },
  TREND: minutes,
  GOLBALFOREIGNTICK: globalTicks,
  GOLBALFOREIGNHISTORYTICK: globalTicks,
  FOREIGNTICK: foreignTicks,
  FOREIGNHISTORYTICK: foreignTicks,
  BONDKLINECHART: { drawType: everywhere('bondDrawType') },
  DBONDKLINE: { drawType: everywhere('dBondDrawType') },
}

/** The setting of all charts that a choice in one of them changes. */
export function storedNameOf(
  name: keyof MenuSettings,
  { kind, featureType, settings }: Pick<MenuSituation, 'kind' | 'featureType' | 'settings'>,
): StoredName | undefined {
  // Must come before the table, which would otherwise give periodKlineIntegrated for a KLINE on
  // PeriodGrid.
  if (name === 'period' && hasOwnPeriod(featureType)) return undefined
  // TREND covers minutes and ticks alike, so the kind alone cannot tell which table applies.
  const table = kind === 'TREND' && settings.period === Period.Ticks ? trades : tables[kind]
  return table?.[name]?.[featureType === Feature.QuotePage ? 0 : 1]
}
