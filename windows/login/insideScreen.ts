import type { Bounds } from '@/contract/window'

/** All browsers know where the room for windows begins; their common standard leaves it out. */
type Room = Screen & { availLeft: number; availTop: number }

/**
 * The height of the desktop's own bar, of which a browser may not know where there are several monitors. A window that
 * has no room under it hangs over the lower edge, or jumps to another monitor.
 */
const BAR = 40

/** The whole of a window has to lie on its screen, which may be smaller: its buttons would be out of reach. */
export function insideScreen({ x, y, width, height: wanted }: Bounds): Bounds {
  const { availLeft, availTop, availWidth, availHeight } = screen as Room
  const height = wanted > availHeight ? availHeight - BAR : wanted
  const fit = (start: number, size: number, first: number, room: number) =>
    Math.max(first, Math.min(start, first + room - size))
  return {
    x: fit(x, width, availLeft, availWidth),
    y: fit(y, height, availTop, availHeight),
    width: Math.min(width, availWidth),
    height,
  }
}
