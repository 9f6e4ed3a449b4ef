import { useChartStore, type SeriesOption } from '@/app_shell/store/chart'
import type { StockCodeKey } from '@/contract/security'
import {
  hasBidAndAsk,
  IsGlobalForeignCurrency,
  IsGoldForeign,
} from '@/dictionaries/market/recordTests'
import { Period } from '../hub/periods'

/** The lines that a chart of ticks may show. */
export interface TickSeries {
  options: readonly Pick<SeriesOption, 'id' | 'name' | 'color'>[]
  /** The ids of the lines that are shown. */
  shown: readonly string[]
  show: (ids: readonly string[]) => void
}

/** The lines of an international currency today. */
export const globalOptions = [
  { id: 'buyPrice', name: '买价', color: '--quote-chart-line-color-1' },
  { id: 'sellPrice', name: '卖价', color: '--quote-chart-line-color-2' },
  { id: 'middlePrice', name: '中间价', color: '--quote-chart-line-color-3' },
]

const FIXING = 'basePrice'
/** Gold's fixing has no ticks. */
export const goldSeries = (options: readonly SeriesOption[]) =>
  options.filter(({ id }) => id !== FIXING)

const shownOf = (options: readonly SeriesOption[]) =>
  options.filter(({ isShow }) => isShow).map(({ id }) => id)
const withShown = (options: readonly SeriesOption[], ids: readonly string[]) =>
  options.map((option) => ({ ...option, isShow: ids.includes(option.id) }))

/** The price lines of a security in a period; nothing where there is one price. */
export function tickSeriesOf(security: StockCodeKey, period: number): TickSeries | undefined {
  const store = useChartStore()
  const isLive = period === Period.Ticks
  if (!isLive && period !== Period.PastTicks) return undefined

  /** Each of these lists is kept with a mark on what is shown. */
  const marked = (
    name:
      | 'foreignTickDataOptions'
      | 'foreignHistoryTickDataOptions'
      | 'globalForeignHistoryTickDataOptions'
      | 'goldForeignDataOptions',
    options: readonly SeriesOption[] = store[name],
  ): TickSeries => ({
    options,
    shown: shownOf(options),
    show: (ids) => store.change(name, withShown(store[name], ids)),
  })

  if (IsGlobalForeignCurrency(security))
    return isLive
      ? {
          options: globalOptions,
          shown: store.globalForeignTickDataOptions,
          show: (ids) => store.change('globalForeignTickDataOptions', [...ids]),
        }
      : marked('globalForeignHistoryTickDataOptions')
  if (hasBidAndAsk(security))
    return marked(isLive ? 'foreignTickDataOptions' : 'foreignHistoryTickDataOptions')
  if (IsGoldForeign(security) && isLive)
    return marked('goldForeignDataOptions', goldSeries(store.goldForeignDataOptions))
  return undefined
}
