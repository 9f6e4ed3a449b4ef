/** Months are counted from the year 0: 2027 × 12 is January 2027. */
export const monthOfDate = (date: number) =>
  Math.floor(date / 10_000) * 12 + (Math.floor(date / 100) % 100) - 1

export const dateInMonth = (month: number, day: number) =>
  Math.floor(month / 12) * 10_000 + ((month % 12) + 1) * 100 + day

/** "2701" */
export const monthDigits = (month: number) => String(dateInMonth(month, 1)).slice(2, 6)
