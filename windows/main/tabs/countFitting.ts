/** The widest that a title gets, and the room that the next one must find. */
const WIDEST = 180

const GAP = 3

/** How many titles of these widths stand in a strip, each with room for the widest. The first one always does. */
export function countFitting(widths: number[], room: number) {
  let start = 0
  const first = widths.findIndex((width) => {
    const fits = start + width + GAP < room && room - start - GAP >= WIDEST
    start += width + GAP
    return !fits
  })
  return Math.max(first < 0 ? widths.length : first, 1)
}
