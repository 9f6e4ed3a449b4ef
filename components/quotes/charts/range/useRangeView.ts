import { onScopeDispose } from 'vue'
import { rangeLabel, type DateRange } from '@/dictionaries/time/ranges'
import type { EngineChart } from '../frame/useEngineChart'
import type { RangeState } from './rangeState'

/** While the user scrolls, the label waits so long for the last step, in ms. */
const LABEL_PAUSE = 120

const SINCE_LISTING = 'listing'

interface Shown {
  state: () => RangeState
  /** The range that is loaded, or on its way. */
  range: () => DateRange | undefined
}

/** Lets a range or a short history fill its chart, and the toolbar name the dates on screen. */
export function useRangeView(chart: EngineChart, { state, range }: Shown) {
  const container = () => chart.engine?.REDarorContainer
  /** The range is on screen as a whole, or is meant to be. */
  let isFullView = false
  let timer: ReturnType<typeof setTimeout> | undefined
  const newestDate = () => container()?.SourceData?.Data.at(-1)?.Date
  /** That of the newest bar when the label was written. */
  let labelledDate: number | undefined

  /**
   * A range that was chosen goes by its own dates as long as all of it is seen, a lock by those of its bars, and so does
   * a range since a listing, which is not known before.
   */
  function dates(): DateRange | undefined {
    const { isLocked, value } = state()
    const isNamed = isFullView && !isLocked && value !== SINCE_LISTING
    return (isNamed ? range() : undefined) ?? container()?.ranges.visibleRange() ?? range()
  }

  function writeLabel() {
    clearTimeout(timer)
    labelledDate = newestDate()
    container()?.ranges.SetToolbarRangeSelection(state().value, rangeLabel(dates()))
  }

  /** Fewer bars than a page fill the width too, unless several charts keep their bars alike. */
  function startOfShortHistory() {
    const shown = container()!
    const isFree = 'isLockKlineCount' in shown && !shown.isLockKlineCount
    const isShort = shown.mainLength < shown.viewport.count
    return isFree && isShort ? shown.SourceData?.Data[0]?.Date : undefined
  }

  function fit() {
    const newest = newestDate()
    const start = isFullView ? range()?.startDate : startOfShortHistory()
    if (start && newest) container()?.SetVisibleDateRange(start, newest)
    writeLabel()
  }

  function follow() {
    const { viewport, mainLength, ranges } = container()!
    const first = ranges.ResolveToolbarDateIndex(range()?.startDate ?? 0, false)
    const isWhole = viewport.offset === first && first + viewport.count >= mainLength
    isFullView &&= isWhole || mainLength === 0
    clearTimeout(timer)
    timer = setTimeout(writeLabel, LABEL_PAUSE)
  }

  chart.listen({ RECV_HISTROY_DATA: fit, RECV_MINUTE_DATA: fit, ON_VIEW_MOVED: follow })
  onScopeDispose(() => clearTimeout(timer))

  return {
    dates,
    writeLabel,
    /** The bar of a week or a longer period takes each new day without a move of the view. */
    followNewest: () => newestDate() !== labelledDate && writeLabel(),
    /** Other data are to come: those of a range, or the newest ones. */
    expect(hasRange: boolean) {
      isFullView = hasRange
      if (container()?.viewport.held?.isRange) container()?.ClearVisibleDateRange()
    },
  }
}
