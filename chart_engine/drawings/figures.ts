import {
  between,
  curve,
  distance,
  exitOf,
  lineThrough,
  moved,
  type Box,
  type Path,
  type Spot,
} from './geometry'

/** A text that begins at its spot and stands on it. */
export interface Label extends Spot {
  text: string
  font?: string
}

/** What a drawing consists of on screen. */
export interface Figure {
  /** Lines that the pointer takes hold of. */
  lines?: Path[]
  /** Lines to take hold of that are always thin: there are many of them. */
  guides?: Path[]
  /** A line that is seen, but not to be taken hold of. */
  extension?: Path
  /** A tinted area. */
  area?: Path
  /** A filled outline. */
  solid?: Path
  labels?: Label[]
  /** A box in which the pointer takes hold anywhere. */
  body?: Box
}

/** The window that a figure is made for. */
export interface Stage extends Box {
  /** Canvas pixels of a CSS pixel, and from one bar to the next. */
  ratio: number
  barWidth: number
  /** The value at a height, as the chart writes it. */
  textAt(y: number): string
  isInRange(y: number): boolean
}

/** Tools of fewer points leave the later ones unread. */
export type Shape = (points: readonly [Spot, Spot, Spot, ...Spot[]], stage: Stage) => Figure

const across = (Y: number, left: number, right: number): Path => [
  { X: left, Y },
  { X: right, Y },
]
const upright = (X: number, top: number, bottom: number): Path => [
  { X, Y: top },
  { X, Y: bottom },
]
const closed = (...corners: Spot[]): Figure => ({
  lines: [[...corners, corners[0]!]],
  area: corners,
})

export const polyline: Shape = (points) => ({ lines: [points] })

export const ray: Shape = ([a, b], stage) => ({
  lines: [[a, b]],
  extension: a.X === b.X ? undefined : [b, exitOf(a, b, stage)],
})

export const trendLine: Shape = ([a, b], stage) => ({ lines: [lineThrough(a, b, stage)] })

export const horizontalLine: Shape = ([{ Y }], { left, right, ratio, textAt, isInRange }) =>
  isInRange(Y)
    ? {
        lines: [across(Y, left, right)],
        labels: [{ X: left, Y, text: textAt(Y), font: `${16 * ratio}px 微软雅黑` }],
      }
    : {}

/** Lines beside the first two points, at shares of the way to the third. */
const parallels =
  (shares: number[], guideShares: number[] = []): Shape =>
  ([a, b, c], stage) => {
    const lineAt = (share: number) => {
      const start = between(a, c, share)
      return lineThrough(start, moved(b, a, start), stage)
    }
    return { lines: shares.map(lineAt), guides: guideShares.map(lineAt) }
  }

export const parallelLines = parallels([0, 1])
export const parallelChannel = parallels([0, 1], [0.5])
/** The first line is the middle of the channel. */
export const priceChannel = parallels([-1, 1], [0])

export const rectangle: Shape = ([a, b]) => closed(a, { X: b.X, Y: a.Y }, b, { X: a.X, Y: b.Y })
export const triangle: Shape = ([a, b, c]) => closed(a, b, c)
export const parallelogram: Shape = ([a, b, c]) => closed(a, b, c, moved(c, b, a))

export const circle: Shape = ([centre, edge]) => {
  const radius = distance(centre, edge)
  const outline = curve(centre, { X: radius, Y: radius }, 0, 1)
  return { lines: [outline], area: outline }
}

/** A rounded top or bottom: it begins at the first point and turns at the second. */
export const arc: Shape = ([a, b]) => ({
  lines: [curve({ X: b.X, Y: a.Y }, { X: a.X - b.X, Y: b.Y - a.Y }, 0, 0.5)],
})

/** A move, and the same move back: mirrored where it ends. */
export const symmetricAngle: Shape = ([a, b]) => ({
  lines: [[a, b, { X: 2 * b.X - a.X, Y: a.Y }]],
  guides: [upright(b.X, a.Y, b.Y)],
})

/** Levels at shares of the way from the first point to the second, each with its price. */
export const levels =
  (shares: number[]): Shape =>
  ([a, b], { textAt, ratio }) => {
    const [left, right] = [Math.min(a.X, b.X), Math.max(a.X, b.X)]
    const heights = shares.map((share) => between(a, b, share).Y)
    const percent = (i: number) => Number((shares[i]! * 100).toFixed(1))
    const labels = heights.map((Y, i) => ({ X: left, Y, text: `${percent(i)}% ${textAt(Y)}` }))
    return {
      guides: heights.map((Y) => across(Y, left, right)),
      labels: withoutCrowding(labels, ratio),
    }
  }

/** Rays from the first point, with so many times the slope towards the second. */
export const fan =
  (slopes: [name: string, slope: number][]): Shape =>
  ([a, b], stage) => {
    // Each ray is named where it leaves the rectangle of the two points.
    const marks = slopes.map(([text, slope]) => ({
      text,
      X: between(a, b, Math.min(1, 1 / slope)).X,
      Y: between(a, b, Math.min(1, slope)).Y,
    }))
    return {
      guides: marks.map((mark) => [a, exitOf(a, mark, stage)]),
      labels: withoutCrowding(marks, stage.ratio),
    }
  }

/** CSS pixels. */
const LABEL_ROOM = { width: 20, height: 11 }

/** Keeps the first of labels that would cover one another. */
function withoutCrowding(labels: Label[], ratio: number): Label[] {
  const kept: Label[] = []
  for (const label of labels) {
    const covers = ({ X, Y }: Spot) =>
      Math.abs(X - label.X) < LABEL_ROOM.width * ratio &&
      Math.abs(Y - label.Y) < LABEL_ROOM.height * ratio
    if (!kept.some(covers)) kept.push(label)
  }
  return kept
}

/** Lines 1, 2, 3, 5, 8 … bars from the first point, towards the second. */
export const fibonacciCycles: Shape = ([a, b], { left, right, top, bottom, barWidth, ratio }) => {
  const step = b.X < a.X ? -barWidth : barWidth
  const furthest = ((step > 0 ? right : left) - a.X) / step
  const marks: Label[] = []
  for (let [bars, next] = [1, 2]; bars <= furthest; [bars, next] = [next, bars + next])
    marks.push({ X: a.X + bars * step, Y: bottom, text: String(bars) })
  return {
    guides: [a, ...marks].map(({ X }) => upright(X, top, bottom)),
    labels: withoutCrowding(marks.toReversed(), ratio),
  }
}
