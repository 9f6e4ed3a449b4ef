import type { EChartsType } from 'echarts/core'

/** As many frames without a change as a flat plot waits. */
const STILL_FRAMES = 10

/**
 * A 3-D plot asks for every frame as long as it lives, also in a hidden tab, because its camera looks for the pointer's
 * moves only then. This lets it rest like any other plot, and has the pointer wake it.
 */
export function restWhenStill(plot: EChartsType) {
  const renderer = plot.getZr()
  // Each new option forbids the rest again.
  renderer.on('rendered', () => renderer.setSleepAfterStill(STILL_FRAMES))
  for (const event of ['mousemove', 'mousewheel', 'pinch'])
    renderer.on(event, () => renderer.wakeUp())
}
