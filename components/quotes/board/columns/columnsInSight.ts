/** Columns beside those in sight are ready before they are scrolled to. */
const SPARE = 2

/** The places of the frozen columns, and of the others that a scrolled board shows. */
export function columnsInSight(
  widths: readonly number[],
  frozen: number,
  scrolled: number,
  room: number,
): number[] {
  const inSight: boolean[] = []
  let end = 0
  widths.forEach((width, place) => {
    const start = end
    end += width
    inSight[place] = place < frozen || (end > scrolled && start < scrolled + room)
  })
  const isNear = (place: number) =>
    inSight.slice(Math.max(0, place - SPARE), place + SPARE + 1).includes(true)
  return widths.map((_, place) => place).filter(isNear)
}
