import { setTimeout as wait } from 'node:timers/promises'
import type { Bounds } from '@/contract/window'
import type { Point } from '../desktop/types'
import type { Frame } from './frame'

/** A move by less than this is the trembling of a click. */
const SLACK = 4
const FRAME_TIME = 16
/** No window is pulled so small that it cannot be found again. */
const SMALLEST = 200

/** "title", or an edge by its points of the compass: "n", "se". */
type Grip = string

/** Where a window stands when its grip has been pulled by `x` and `y`; the opposite edges stay. */
function pulled(from: Bounds, grip: Grip, { x, y }: Point, fit: Frame['fit']): Bounds {
  if (grip === 'title') return { ...from, x: from.x + x, y: from.y + y }
  const along = (more: string, less: string) =>
    Number(grip.includes(more)) - Number(grip.includes(less))
  const { width, height } = fit({
    ...from,
    width: Math.max(from.width + x * along('e', 'w'), SMALLEST),
    height: Math.max(from.height + y * along('s', 'n'), SMALLEST),
  })
  return {
    x: grip.includes('w') ? from.x + from.width - width : from.x,
    y: grip.includes('n') ? from.y + from.height - height : from.y,
    width,
    height,
  }
}

export interface Press extends Point {
  grip: Grip
  /** How far from the window's left edge, as a part of its width. */
  across: number
  /** How far from the window's top. */
  down: number
}

/**
 * Moves or sizes a window for as long as the button is held. The window manager cannot be asked to do it:
 * the engine keeps the pointer to itself until the button is let go.
 */
export async function pull(
  frame: Frame,
  press: Press,
  heldPointer: () => Promise<Point | undefined>,
) {
  let from: Bounds | undefined
  await frame.refresh()
  for (let now; (now = await heldPointer()); await wait(FRAME_TIME)) {
    // The page tells whole pixels of its own, cut off: rounded, every pull would add to the way.
    const way = { x: Math.floor(now.x) - press.x, y: Math.floor(now.y) - press.y }
    if (!from && Math.hypot(way.x, way.y) < SLACK) continue
    from ??= takeUp(frame, press)
    // A resting pointer counts, too: a window that is still leaving its maximised state takes no new position.
    frame.setBounds(pulled(from, press.grip, way, frame.fit))
  }
}

/** A maximised window takes its earlier size, under the pointer. */
function takeUp(frame: Frame, { x, y, across, down }: Press): Bounds {
  const bounds = frame.getBounds()
  if (!frame.isMaximized()) return bounds
  frame.unmaximize()
  return { ...bounds, x: Math.round(x - across * bounds.width), y: Math.round(y - down) }
}
