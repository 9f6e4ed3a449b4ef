import { computed, effectScope, onScopeDispose, ref, shallowReactive, watch, type Ref } from 'vue'
import type { FeedState } from '../frame/useChartFeed'
import type { EngineChart } from '../frame/useEngineChart'
import { useOverlayList, type Overlay, type OverlayStorage } from './overlayList'

/** The data of one overlay. It lives in a scope of its own, whose end takes it off the chart. */
export interface OverlayFeed {
  state: Readonly<Ref<FeedState>>
  /** The chart has new data of its own security. */
  onMainData(): void
}

interface OverlaySetup extends OverlayStorage {
  isOn: () => boolean
  /** The engine's event that tells of new data of the main security. */
  mainDataEvent: 'RECV_HISTROY_DATA' | 'RECV_MINUTE_DATA'
  /** Gets the overlay's place in the list too, which may change. */
  follow: (overlay: Overlay, place: () => number) => OverlayFeed
}

/** Keeps every overlay of a chart alive, each by itself: one that fails takes no other with it. */
export function useOverlays(chart: EngineChart, setup: OverlaySetup) {
  const list = useOverlayList(setup)
  /** How often the user has asked for the picker since it was closed. */
  const asked = ref(0)
  const running = shallowReactive(new Map<string, OverlayFeed & { stop(): void }>())

  function start(overlay: Overlay) {
    const scope = effectScope(true)
    const place = () => list.items.value.findIndex(({ Symbol }) => Symbol === overlay.Symbol)
    const feed = scope.run(() => setup.follow(overlay, place))!
    running.set(overlay.Symbol, { ...feed, stop: () => scope.stop() })
  }

  function show(wanted: readonly Overlay[]) {
    for (const [key, feed] of running) {
      if (wanted.some(({ Symbol }) => Symbol === key)) continue
      feed.stop()
      running.delete(key)
    }
    for (const overlay of wanted) if (!running.has(overlay.Symbol)) start(overlay)
  }
  watch(() => (setup.isOn() ? list.items.value : []), show, { immediate: true })
  onScopeDispose(() => show([]))

  chart.listen({
    ON_OVERLAY_DEL: list.remove,
    [setup.mainDataEvent]: () => running.forEach((feed) => feed.onMainData()),
  })

  const inState = (state: FeedState) =>
    list.items.value.filter(({ Symbol }) => running.get(Symbol)?.state.value === state)

  const pickOverlay = () => void asked.value++
  return {
    list,
    asked,
    failed: computed(() => inState('failed')),
    refused: computed(() => inState('refused')),
    /** The lines of the chart's menu. */
    commands: { pickOverlay, clearOverlays: list.clear },
  }
}

export type Overlays = ReturnType<typeof useOverlays>
