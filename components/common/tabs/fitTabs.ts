/** The run of tabs that a strip shows, and whether others are left over. */
export interface TabRun {
  start: number
  end: number
  isMore: boolean
}

/** Room kept free for the "more" button, whether or not it is needed. */
const moreButton = 40

/** How many of these widths fit, from the first one on. */
export function countFitting(widths: number[], room: number) {
  let used = 0
  const first = widths.findIndex((width) => (used += width) > room)
  return first < 0 ? widths.length : first
}

const sum = (widths: number[]) => widths.reduce((total, width) => total + width, 0)

/** Shows the tabs from a position on. The first one shows however narrow the strip is. */
export function fitForward(widths: number[], from: number, room: number): TabRun {
  const fitting = countFitting(widths.slice(from), room - moreButton)
  const end = from + Math.max(fitting, 1) - 1
  return { start: from, end, isMore: from > 0 || end < widths.length - 1 }
}

/** Shows the tabs up to a position, and those after it for which there is room left. */
export function fitBackward(widths: number[], to: number, room: number): TabRun {
  const before = widths.slice(0, to + 1).reverse()
  const start = to - Math.max(countFitting(before, room - moreButton), 1) + 1
  const left = room - moreButton - sum(widths.slice(start, to + 1))
  const end = to + countFitting(widths.slice(to + 1), left)
  return { start, end, isMore: start > 0 || end < widths.length - 1 }
}
