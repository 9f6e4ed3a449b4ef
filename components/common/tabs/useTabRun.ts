/*
 * Keeps the run of tabs that fits a strip, and fits it anew when the strip's size or the tabs
 * change or a tab is revealed. All three go through `show`, which measures after rendering and
 * turns to `reveal` again if the current tab fell outside the run.
 */
import { nextTick, ref, shallowRef, watch } from 'vue'
import { useElementSize } from '../useElementSize'
import { fitBackward, fitForward, type TabRun } from './fitTabs'

/** Which tabs of a strip are in sight, with the current one always among them. */
export function useTabRun(options: {
  strip: () => HTMLElement | null
  /** The drawn tabs, the hidden ones included. */
  elements: () => ArrayLike<HTMLElement>
  tabs: () => readonly unknown[]
}) {
  const currentIndex = ref(-1)
  const run = shallowRef<TabRun>({ start: 0, end: options.tabs().length - 1, isMore: false })
  let stripWidth = 0

  /** Fits after the next render, when the tabs can be measured. */
  async function show(fit: typeof fitForward, position: number) {
    await nextTick()
    const widths = Array.from(options.elements(), (element) => element.offsetWidth + 2)
    // Before the first size is known, or without tabs, the run stays as it is.
    if (!stripWidth || !widths.length) return
    run.value = fit(widths, Math.max(0, Math.min(position, widths.length - 1)), stripWidth)
    const current = currentIndex.value
    if (current >= 0 && (current < run.value.start || current > run.value.end)) reveal(current)
  }

  function reveal(position: number) {
    currentIndex.value = position
    const { start, end } = run.value
    // A tab at the edge is fitted again too: in a run from 2 to 5, revealing 5 fits backward from
    // it, while 3 moves nothing.
    if (position <= start) void show(fitForward, position)
    else if (position >= end) void show(fitBackward, position)
  }

  useElementSize(options.strip, ({ width }) => {
    const { start, end } = run.value
    const grew = width > stripWidth
    const startsAtCurrent = currentIndex.value === start
    const reachesLast = end === options.tabs().length - 1
    stripWidth = width
    // A run that reaches the last tab stays anchored there, so a growing strip brings in earlier
    // tabs. If the strip shrinks while the current tab starts the run, fitting forward keeps that
    // tab in sight.
    if (reachesLast && (!startsAtCurrent || grew)) void show(fitBackward, end)
    else void show(fitForward, start)
  })

  // The copy reads each entry, so that changes within a reactive list are noticed too.
  watch(
    () => [...options.tabs()],
    ({ length }) => void show(fitBackward, Math.min(run.value.end, length - 1)),
  )

  return { currentIndex, run, reveal }
}
