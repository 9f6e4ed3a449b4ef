import { computed, shallowRef, watch } from 'vue'
import { useChartStore } from '@/app_shell/store/chart'
import { Feature } from '@/dictionaries/features'
import { IsFutures } from '@/dictionaries/market/keyTests'
import type { KlineBar } from '@/dictionaries/series/bars'
import type { EngineChart, EngineEvents } from '../frame/useEngineChart'
import { isCommodityIndex } from '../menus/classes'
import { useToolReport } from '../useToolReport'
import type { KlineChartProps } from './props'
import { volumeKindsOf } from './volumeKinds'

interface WindowEvents {
  (event: 'changeSubIndex', name: string): void
  (event: 'changeSubTypeFromIndexTitle', isFromTitle: true): void
  (event: 'changeWindowCount', count: number): void
  (event: 'increaseWindowCount'): void
  (event: 'decreaseWindowCount'): void
}

/** The windows below the prices: volume, open interest and the indicators that the user chose. */
export function useIndicatorWindows(
  props: KlineChartProps,
  chart: EngineChart<'历史K线图'>,
  emit: WindowEvents,
) {
  const store = useChartStore()
  const manager = props.indexManager
  const volumeKinds = shallowRef(['VOL'])
  /** The user's choice, where the bars have it. */
  const volIndexType = computed(() => {
    const kinds = volumeKinds.value
    return kinds.includes(store.volIndexType) ? store.volIndexType : (kinds[0] ?? '')
  })

  /** The screen marks the tab of the selected indicator, or none. Below another chart the tabs are that one's. */
  function tellSelected() {
    const name = manager.selectedIndicator ?? ''
    if (props.isShown && chart.engine && name !== props.subIndexType) emit('changeSubIndex', name)
  }
  watch(() => props.isShown, tellSelected)

  /** The manager alone knows the windows. Whoever changes its list shows it with this. */
  function show() {
    const { shownWindows, selectedIndex, isEnlarged } = manager
    const names = shownWindows.map(({ Index }) => Index)
    if (isEnlarged) chart.engine?.DrawEnlargedIndex(names[1]!)
    else chart.engine?.ChangeIndexWindowCount(names.length, names, selectedIndex)
    tellSelected()
  }

  function fill() {
    const { windowCount, mainIndexTypeKline } = props
    manager.getSubWindowData(windowCount, mainIndexTypeKline, volIndexType.value)
    show()
  }
  watch(
    () => props.windowCount,
    (count) => count !== manager.windows.length && fill(),
  )

  /** Futures show their open interest on the page of a security. */
  const hasOpenInterest = () =>
    props.featureType === Feature.QuotePage &&
    IsFutures(props.stockCodeKey) &&
    !isCommodityIndex(props.stockCodeKey)
  manager.setShowCJLFrame(hasOpenInterest())
  watch(hasOpenInterest, (isShown) => {
    manager.setShowCJLFrame(isShown)
    fill()
  })

  watch(volIndexType, (name) => {
    if (!name) return
    manager.updateVolumeIndex(name)
    show()
  })
  chart.follow(
    () => props.mainIndexTypeKline,
    (engine, name) => {
      manager.updateMainIndex(name)
      engine.ChangeIndex(0, name)
      show()
    },
  )

  /** An indicator that the user chose outside of the chart. */
  watch(
    () => props.subIndexType,
    (name) => {
      if (!name || props.isChangeSubTypeFromIndexTitle || name === manager.selectedIndicator) return
      manager.choose(name)
      show()
      const { length } = manager.windows
      if (length !== props.windowCount) emit('changeWindowCount', length)
    },
  )

  /** An indicator that the user chose at the title of another. */
  function changeSub(last: string, name: string) {
    if (!manager.isUpdateIndex(name)) return
    manager.updateSelectedIndexByIndexType(last)
    manager.updateIndex(name)
    emit('changeSubTypeFromIndexTitle', true)
    show()
  }

  const report = useToolReport(() => props.stockCodeKey)
  function changeVolume(name: string) {
    report('切换指标')
    store.changeVolIndexType(name)
  }

  const events: EngineEvents = {
    ON_SELECT_SUBINDEX(name: string) {
      if (!name) return
      manager.updateSelectedIndexByIndexType(name)
      tellSelected()
    },
    ON_CLICK_INDEX_KLINE_CLOSE(_name: string, window: number) {
      manager.removeIndexTypeByIndexType(manager.shownWindows[window]!.Index)
      show()
      emit('decreaseWindowCount')
    },
    ON_ENLARGE_INDEX(window: number) {
      manager.setEnlarged(true, window)
      show()
    },
    ON_UNENLARGE_INDEX() {
      manager.setEnlarged(false)
      show()
    },
  }

  return {
    events,
    volIndexType,
    volumeKinds,
    changeSub,
    changeVolume,
    /** New bars are there: shows what they have of volume. Answers whether that is anything. */
    showVolumeOf(bars: readonly KlineBar[]): boolean {
      volumeKinds.value = volumeKindsOf(bars, props.periodTypeKline)
      const isShown = volumeKinds.value.length > 0
      const count = manager.windows.length
      manager.setShowVolFrame(isShown)
      if (manager.windows.length > count) emit('increaseWindowCount')
      if (manager.windows.length < count) emit('decreaseWindowCount')
      // Only the page of a security has a way to open a window again. Elsewhere new bars bring it back.
      const isShort =
        props.featureType !== Feature.QuotePage && manager.windows.length < props.windowCount
      if (isShown && isShort && chart.engine) fill()
      else show()
      return isShown
    },
  }
}
