/*
 * Works out which curves a chart draws and which of their series are checked. The main curve and
 * the stored overlays form `set`; when it changes, `followCurves` adapts `choice`, from which
 * `checked`, the options and the stored record follow. The user's ticks enter through `toggle` and
 * take the same way from `choice` on.
 */
import { computed, shallowRef, watch } from 'vue'
import { useStored } from '@/app_shell/storage/useStored'
import { useOverlayList } from '@/components/quotes/charts/overlays/overlayList'
import { seriesOptionsOf } from '@/components/quotes/charts/series/lines'
import type { MultiTermSeriesOption } from '@/components/quotes/charts/series/types'
import type { CurveChoice, CurveFamily } from './families'
import {
  changeChecks,
  fitChecks,
  followCurves,
  linesOf,
  lockedOf,
  type SeriesChoice,
} from './series'

const MOST_CURVE_OVERLAYS = 2

export type CurveSeries = ReturnType<typeof useCurveSeries>

/** The curves of a chart and the series of them that the user wants; both survive a restart. */
export function useCurveSeries({ keys }: CurveFamily, main: () => CurveChoice) {
  const overlays = useOverlayList(
    { overlayName: keys.overlays, symbol: () => '', lineType: '' },
    MOST_CURVE_OVERLAYS,
  )
  // Cut to the limit here too, whatever the list holds, so there are at most three curves.
  const overlaid = computed(() =>
    overlays.items.value
      .slice(0, MOST_CURVE_OVERLAYS)
      .map(({ stockCodeKey: { prod_code, prod_name = '' } }) => ({
        value: prod_code,
        name: prod_name,
      })),
  )
  // An overlay that is also the main curve is left out, or it would be drawn twice.
  const curves = computed(() => [
    main(),
    ...overlaid.value.filter(({ value }) => value !== main().value),
  ])
  // Keeps such an overlay, unlike `curves`. Without it, an overlay that was the main curve for a
  // while would count as newly added afterwards and come back with all its series.
  const set = computed(() => ({
    main: main().value,
    overlays: overlaid.value.map(({ value }) => value),
  }))

  const stored = useStored(
    keys.series,
    {
      multiOptions: [] as MultiTermSeriesOption[],
      multiCheckOptions: [] as readonly string[],
    },
    { isText: true },
  )
  // Stored checks may belong to curves that are gone, so they are fitted to the present set. What
  // is remembered is not stored and begins empty.
  const choice = shallowRef<SeriesChoice>({
    checked: fitChecks(stored.value.multiCheckOptions, set.value),
    remembered: [],
  })
  watch(set, (after, before) => (choice.value = followCurves(choice.value, before, after)))

  const checked = computed(() => choice.value.checked)
  const options = computed(() => {
    const locked = lockedOf(checked.value, main().value)
    return seriesOptionsOf(curves.value.flatMap(linesOf)).map((option) => ({
      ...option,
      disabled: option.value === locked,
    }))
  })
  // Not immediate: the fitted checks are first written when they change.
  watch(checked, (multiCheckOptions) => {
    stored.value = { multiOptions: options.value, multiCheckOptions }
  })

  return {
    overlays,
    curves,
    options,
    checked,
    toggle(id: string, isWanted: boolean) {
      const ids = options.value.map(({ value }) => value)
      // Built from the options, so the ids keep their order and those of other curves fall away.
      const wanted = ids.filter((other) =>
        other === id ? isWanted : checked.value.includes(other),
      )
      choice.value = changeChecks(choice.value, wanted)
    },
  }
}
