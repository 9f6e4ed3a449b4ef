export interface Point {
  x: number
  y: number
}

export interface Size {
  width: number
  height: number
}

export interface Box extends Size {
  left: number
  top: number
}

export const TOOLBAR_HEIGHT = 30
const TOOLBAR_GAP = 5
const PAGE_MARGIN = 2

const clamp = (value: number, highest: number) => Math.max(0, Math.min(value, highest))

export const inside = ({ x, y }: Point, { width, height }: Size): Point => ({
  x: clamp(x, width),
  y: clamp(y, height),
})

export const isSamePoint = (a: Point, b: Point) => a.x === b.x && a.y === b.y

/** Never thinner than a pixel: that would be no picture. */
export const between = (a: Point, b: Point): Box => ({
  left: Math.min(a.x, b.x),
  top: Math.min(a.y, b.y),
  width: Math.max(Math.abs(a.x - b.x), 1),
  height: Math.max(Math.abs(a.y - b.y), 1),
})

/** What a click without a drag selects. */
export const wholePage = ({ width, height }: Size): Box =>
  between({ x: PAGE_MARGIN, y: PAGE_MARGIN }, { x: width - PAGE_MARGIN, y: height - PAGE_MARGIN })

export const moved = (box: Box, from: Point, to: Point, page: Size): Box => ({
  ...box,
  left: clamp(box.left + to.x - from.x, page.width - box.width),
  top: clamp(box.top + to.y - from.y, page.height - box.height),
})

export type Handle = 'n' | 's' | 'w' | 'e' | 'nw' | 'ne' | 'sw' | 'se'

/** The edges nearest to the press follow the pointer, the opposite ones stay. */
export function resized(box: Box, handle: Handle, press: Point, pointer: Point): Box {
  const edges = (axis: 'x' | 'y', start: number, length: number, follows: boolean) => {
    if (!follows) return [start, start + length] as const
    return [press[axis] < start + length / 2 ? start + length : start, pointer[axis]] as const
  }
  const [x1, x2] = edges('x', box.left, box.width, /[we]/.test(handle))
  const [y1, y2] = edges('y', box.top, box.height, /[ns]/.test(handle))
  return between({ x: x1, y: y1 }, { x: x2, y: y2 })
}

/** Puts the toolbar below the box, else above it, else inside its top. */
export function toolbarPosition(
  { left, top, width, height }: Box,
  toolbarWidth: number,
  page: Size,
) {
  const room = TOOLBAR_HEIGHT + TOOLBAR_GAP
  const isBelow = page.height - top - height >= room
  const above = top >= room ? top - room : top + TOOLBAR_GAP
  return {
    left: Math.max(left + width - toolbarWidth, 0),
    top: isBelow ? top + height + TOOLBAR_GAP : above,
    isBelow,
  }
}

const LONGEST_HEAD = 20

/** The outline of an arrow that grows from a point to its head. */
export function arrowPolygon(start: Point, tip: Point): Point[] {
  const length = Math.hypot(tip.x - start.x, tip.y - start.y)
  if (!length) return []
  const side = Math.min((1.1 * length) / 2, LONGEST_HEAD)
  const [head, shaft] = [0.4 * side, 0.2 * side]
  const back = Math.sqrt(side ** 2 - head ** 2)
  const [dx, dy] = [(tip.x - start.x) / length, (tip.y - start.y) / length]
  const atBase = (aside: number) => ({
    x: tip.x - dx * back - dy * aside,
    y: tip.y - dy * back + dx * aside,
  })
  return [start, atBase(shaft), atBase(head), tip, atBase(-head), atBase(-shaft)]
}

const LEAST_TEXT = { width: 60, height: 36 }

/** The room for a text that begins at a point of the box; too near an edge it begins earlier. */
export function textBox(at: Point, { width, height }: Size): Box {
  const left = clamp(at.x, width - LEAST_TEXT.width)
  const top = clamp(at.y, height - LEAST_TEXT.height)
  return {
    left,
    top,
    width: Math.max(width - left, LEAST_TEXT.width),
    height: Math.max(height - top, LEAST_TEXT.height),
  }
}

/** Breaks a text so that no line reaches a width. */
export function wrapLines(text: string, width: number, measure: (line: string) => number) {
  return text.split('\n').flatMap((paragraph) => {
    const lines = ['']
    for (const character of paragraph) {
      const line = lines.at(-1)!
      if (line && measure(line + character) >= width) lines.push(character)
      else lines[lines.length - 1] = line + character
    }
    return lines
  })
}

/** A typed width of the brush, as it counts. */
export const brushWidth = (typed: number) => Math.max(1, Math.min(Math.trunc(typed) || 1, 20))
