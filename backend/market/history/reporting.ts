/** The last days (MMDD) on which the first three quarters are reported; the year comes with the first. */
const deadlines = [430, 831, 1031]

const lastDays = [331, 630, 930, 1231]

/** The newest reports that are published on a date, and the part of the year that they cover. */
export function reportsAt(date: number) {
  const thisYear = Math.floor(date / 10_000)
  const passed = deadlines.filter((deadline) => date % 10_000 > deadline).length
  const [year, quarter] = passed ? [thisYear, passed] : [thisYear - 1, 3]
  return { year, quarter, part: quarter / 4, lastYear: year - 1 }
}

/** The last days of the quarters that are reported on a date, the newest first. */
export function quarterEnds(date: number, count: number): number[] {
  const { year, quarter } = reportsAt(date)
  return Array.from({ length: count }, (_, back) => {
    const index = year * 4 + quarter - 1 - back
    return Math.floor(index / 4) * 10_000 + lastDays[index % 4]!
  })
}
