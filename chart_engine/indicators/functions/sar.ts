import { columnFunction, type Column, type ColumnFunction } from './define'

function highest(x: Column, from: number, to: number): number {
  let best = x[from]!
  for (let i = from + 1; i <= to; i++) if (x[i]! > best) best = x[i]!
  return best
}

function lowest(x: Column, from: number, to: number): number {
  let best = x[from]!
  for (let i = from + 1; i <= to; i++) if (x[i]! < best) best = x[i]!
  return best
}

/**
 * The parabolic stop-and-reverse: a stop that follows the trend and turns it when the price gets
 * there. A trend starts at the extreme of the last `period` bars; `step` and `limit` are percents of
 * the way to the trend's extreme that the stop goes in a bar, more with every new extreme.
 */
const stopAndReverse = columnFunction(
  'xxnnn',
  (out, _from, end, high, low, period, step, limit) => {
    out.fill(NaN, 0, end)
    const start = Math.max(1, period - 1)
    if (period < 1 || start >= end) return

    const recent = (i: number) => Math.max(0, i - period + 1)
    let isRising = high[start]! + low[start]! >= high[0]! + low[0]!
    let stop = isRising ? lowest(low, 0, start) : highest(high, 0, start)
    let extreme = isRising ? highest(high, 0, start) : lowest(low, 0, start)
    let speed = step
    out[start] = stop

    for (let i = start + 1; i < end; i++) {
      stop += (speed / 100) * (extreme - stop)
      if (isRising ? low[i]! < stop : high[i]! > stop) {
        isRising = !isRising
        stop = isRising ? lowest(low, recent(i), i) : highest(high, recent(i), i)
        extreme = isRising ? high[i]! : low[i]!
        speed = step
      } else if (isRising ? high[i]! > extreme : low[i]! < extreme) {
        extreme = isRising ? high[i]! : low[i]!
        speed = Math.min(speed + step, limit)
      }
      out[i] = stop
    }
  },
)

export const SAR: ColumnFunction = {
  ...stopAndReverse,
  reads: ['HIGH', 'LOW'],
  drawnAs: 'dots',
}
