import type { Direction } from './rowWindow'

/** A turn of the wheel is many events: one step is taken in `pause` ms. */
export function wheelSteps(
  step: (direction: Direction, event: WheelEvent) => void,
  { pause = 100 } = {},
) {
  let taken = -Infinity
  return (event: WheelEvent) => {
    if (!event.deltaY || event.timeStamp - taken < pause) return
    taken = event.timeStamp
    step(event.deltaY > 0 ? 'down' : 'up', event)
  }
}
