import type { Pen } from '../types'
import type { LineGeometry } from './line'

type XY = [x: number, y: number]

/**
 * The area between two lines: in the first colour where the first line is higher on the screen, in
 * the second where the second one is.
 */
export function drawBand(
  pen: Pen,
  first: ArrayLike<number>,
  second: ArrayLike<number>,
  { start, end, origin, slot, scale }: LineGeometry,
  colors: readonly [string, string],
): void {
  const lines: [XY[], XY[]] = [[], []]
  for (let i = start; i < end; i++) {
    if (isNaN(first[i]!) || isNaN(second[i]!)) continue
    const x = origin + i * slot
    lines[0].push([x, scale.zero + first[i]! * scale.perUnit])
    lines[1].push([x, scale.zero + second[i]! * scale.perUnit])
  }
  if (lines[0].length < 2) return

  const trace = (points: XY[]) => {
    pen.beginPath()
    points.forEach(([x, y], i) => (i === 0 ? pen.moveTo(x, y) : pen.lineTo(x, y)))
    pen.closePath()
  }
  const floor = Math.max(...lines.flat().map(([, y]) => y)) + 1

  pen.save()
  trace([...lines[0], ...lines[1].toReversed()])
  pen.clip()
  lines.forEach((line, i) => {
    trace([...line, [line.at(-1)![0], floor], [line[0]![0], floor]])
    pen.fillStyle = colors[i]!
    pen.fill()
  })
  pen.restore()
}
