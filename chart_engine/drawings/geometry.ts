/** A place in canvas pixels. */
export interface Spot {
  X: number
  Y: number
}

export interface Box {
  left: number
  right: number
  top: number
  bottom: number
}

/** Spots that are joined one after the other. */
export type Path = readonly Spot[]

export const distance = (a: Spot, b: Spot) => Math.hypot(b.X - a.X, b.Y - a.Y)

/** `spot`, moved as far as it is from `from` to `to`. */
export const moved = (spot: Spot, from: Spot, to: Spot): Spot => ({
  X: spot.X + to.X - from.X,
  Y: spot.Y + to.Y - from.Y,
})

/** The share 0 is `a`, 1 is `b`. */
export const between = (a: Spot, b: Spot, share: number): Spot => ({
  X: a.X + (b.X - a.X) * share,
  Y: a.Y + (b.Y - a.Y) * share,
})

/** Where the ray from `from` through `through` leaves the box, but not before `through`. */
export function exitOf(from: Spot, through: Spot, box: Box): Spot {
  const steps = (start: number, next: number, low: number, high: number) =>
    next === start ? Infinity : ((next > start ? high : low) - start) / (next - start)
  const share = Math.min(
    steps(from.X, through.X, box.left, box.right),
    steps(from.Y, through.Y, box.top, box.bottom),
  )
  return share > 1 && share < Infinity ? between(from, through, share) : through
}

/** The straight line through two spots, from edge to edge. */
export const lineThrough = (a: Spot, b: Spot, box: Box): Path => [
  exitOf(b, a, box),
  exitOf(a, b, box),
]

const STEPS_OF_A_TURN = 72

/** A part of an ellipse; angles count in turns, clockwise from the right. */
export function curve(centre: Spot, radii: Spot, from: number, to: number): Path {
  const steps = Math.ceil(Math.abs(to - from) * STEPS_OF_A_TURN)
  return Array.from({ length: steps + 1 }, (_, step) => {
    const angle = 2 * Math.PI * (from + ((to - from) * step) / steps)
    return { X: centre.X + radii.X * Math.cos(angle), Y: centre.Y + radii.Y * Math.sin(angle) }
  })
}

function distanceToSegment(spot: Spot, a: Spot, b: Spot): number {
  const along = (spot.X - a.X) * (b.X - a.X) + (spot.Y - a.Y) * (b.Y - a.Y)
  const share = along / (distance(a, b) ** 2 || 1)
  return distance(spot, between(a, b, Math.min(Math.max(0, share), 1)))
}

export const isNearPath = (spot: Spot, path: Path, reach: number): boolean =>
  path.some((end, i) => i > 0 && distanceToSegment(spot, path[i - 1]!, end) <= reach)

export const isInBox = ({ X, Y }: Spot, box: Box): boolean =>
  X >= box.left && X <= box.right && Y >= box.top && Y <= box.bottom

export const overlap = (a: Box, b: Box): boolean =>
  a.left <= b.right && b.left <= a.right && a.top <= b.bottom && b.top <= a.bottom

export function boundsOf(path: Path): Box {
  const box = { left: Infinity, right: -Infinity, top: Infinity, bottom: -Infinity }
  for (const { X, Y } of path) {
    box.left = Math.min(box.left, X)
    box.right = Math.max(box.right, X)
    box.top = Math.min(box.top, Y)
    box.bottom = Math.max(box.bottom, Y)
  }
  return box
}
