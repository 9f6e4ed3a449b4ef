import { computed, nextTick, shallowRef, watch } from 'vue'
import { useChartStore } from '@/app_shell/store/chart'
import { Feature } from '@/dictionaries/features'
import { IsFutures } from '@/dictionaries/market/keyTests'
import type { EngineChart, EngineEvents } from '../frame/useEngineChart'
import { Placed } from '../indicators/indexManager'
import { isCommodityIndex } from '../menus/classes'
import { useToolReport } from '../useToolReport'
import type { KlineBar } from './bars'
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
  const volumeKinds = shallowRef(['VOL'])
  /** The user's choice, where the bars have it. */
  const volIndexType = computed(() => {
    const kinds = volumeKinds.value
    return kinds.includes(store.volIndexType) ? store.volIndexType : (kinds[0] ?? '')
  })

  /** The windows as they are; with another number of them they are filled anew. */
  function windowsFor(count: number) {
    const manager = props.indexManager
    return manager.windows.length === count
      ? manager.windows
      : manager.getSubWindowData(count, props.mainIndexTypeKline, volIndexType.value)
  }

  /** The screen marks the tab of the selected indicator, or none. Below another chart the tabs are that one's. */
  function tellSelected() {
    const name = props.indexManager.selectedIndicator ?? ''
    if (props.isShown && chart.engine && name !== props.subIndexType) emit('changeSubIndex', name)
  }
  watch(() => props.isShown, tellSelected)

  function showWindows() {
    const manager = props.indexManager
    const names = windowsFor(props.windowCount).map(({ Index }) => Index)
    if (manager.isEnlarged) {
      manager.setEnlarged(false)
      chart.engine?.ResetEnlargedIndex(names, manager.selectedIndex)
    } else chart.engine?.ChangeIndexWindowCount(names.length, names, manager.selectedIndex)
    tellSelected()
  }
  watch(() => props.windowCount, showWindows)

  /** Futures show their open interest on the page of a security. */
  const hasOpenInterest = () =>
    props.featureType === Feature.QuotePage &&
    IsFutures(props.stockCodeKey) &&
    !isCommodityIndex(props.stockCodeKey)
  props.indexManager.setShowCJLFrame(hasOpenInterest())
  watch(hasOpenInterest, (isShown) => {
    const manager = props.indexManager
    manager.setShowCJLFrame(isShown)
    manager.getSubWindowData(props.windowCount, props.mainIndexTypeKline, volIndexType.value)
    showWindows()
  })

  chart.follow(
    () => volIndexType.value,
    (engine, name) => {
      const manager = props.indexManager
      if (!name) return
      manager.updateVolumeIndex(name)
      const second = (manager.isEnlarged ? manager.enlargedWindow : manager.windows)[1]
      if (second && second === manager.volumeWindow) engine.ChangeIndex(1, name)
    },
  )
  chart.follow(
    () => props.mainIndexTypeKline,
    (engine, name) => {
      engine.ChangeIndex(0, name)
      props.indexManager.updateMainIndex(name)
    },
  )

  /** An indicator that the user chose outside of the chart. */
  function showIndicator(name: string) {
    const manager = props.indexManager
    if (!name || props.isChangeSubTypeFromIndexTitle) return
    const isEnlarged = manager.isEnlarged && manager.showVolFrame
    const placed = isEnlarged ? Placed.Nowhere : manager.ifUpdateIndex(name)
    if (placed !== Placed.Nowhere) return emit('changeWindowCount', manager.windows.length)
    const isNew = manager.isUpdateIndex(name)
    if (isNew) manager.updateIndex(name)
    else manager.updateSelectedIndexByIndexType(name)
    if (isEnlarged) showWindows()
    else if (isNew) chart.engine?.ChangeIndex(manager.selectedIndex, name)
    else chart.engine?.ChangeSelectedFrame(manager.selectedIndex)
  }
  watch(() => props.subIndexType, showIndicator)

  /** An indicator that the user chose at the title of another. The screen hears of it, and must not apply it again. */
  async function changeSub(last: string, name: string) {
    const manager = props.indexManager
    if (!manager.isUpdateIndex(name)) return
    manager.updateSelectedIndexByIndexType(last)
    manager.updateIndex(name)
    chart.engine?.ChangeIndex(manager.isEnlarged ? 1 : manager.selectedIndex, name)
    emit('changeSubTypeFromIndexTitle', true)
    await nextTick()
    emit('changeSubIndex', name)
  }

  const report = useToolReport(() => props.stockCodeKey)
  function changeVolume(name: string) {
    report('切换指标')
    store.changeVolIndexType(name)
  }

  const events: EngineEvents = {
    ON_SELECT_SUBINDEX: (name: string) => {
      if (!name) return
      props.indexManager.updateSelectedIndexByIndexType(name)
      emit('changeSubIndex', name)
    },
    ON_CLICK_INDEX_KLINE_CLOSE: (_name: string, window: number) => {
      const manager = props.indexManager
      // The engine's names of the volume and of the open interest are not always those of the list.
      const enlarged = manager.enlargedWindow[window]
      if (enlarged) manager.removeIndexTypeByIndexType(enlarged.Index)
      else manager.removeIndexTypeByIndex(window)
      emit('decreaseWindowCount')
    },
    ON_ENLARGE_INDEX: (window: number) => {
      const name = props.indexManager.getIndexTypeByWindowIndex(window)
      if (!name) return
      props.indexManager.setEnlarged(true, window)
      chart.engine?.DrawEnlargedIndex(name)
    },
    ON_UNENLARGE_INDEX: showWindows,
  }

  return {
    events,
    volIndexType,
    volumeKinds,
    changeSub,
    changeVolume,
    /** New bars are there: shows what they have of volume. Answers whether that is anything. */
    showVolumeOf(bars: readonly KlineBar[]): boolean {
      const manager = props.indexManager
      volumeKinds.value = volumeKindsOf(bars, props.periodTypeKline)
      const isShown = volumeKinds.value.length > 0
      const count = manager.windows.length
      manager.setShowVolFrame(isShown)
      if (manager.windows.length > count) emit('increaseWindowCount')
      if (manager.windows.length < count) emit('decreaseWindowCount')
      // Only the page of a security has a way to open a window again. Elsewhere new bars bring it back.
      const isShort =
        props.featureType !== Feature.QuotePage && manager.windows.length < props.windowCount
      if (isShown && isShort && chart.engine) showWindows()
      tellSelected()
      return isShown
    },
  }
}
