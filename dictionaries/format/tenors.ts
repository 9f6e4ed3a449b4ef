/** An FX forward names the first days by what they settle on, a swap by the nights that it spans. */
const forwardBySwap: Readonly<Record<string, string>> = { ON: 'TOD', TN: 'TOM', SN: '1D' }
const swapByForward: Readonly<Record<string, string>> = Object.fromEntries(
  Object.entries(forwardBySwap).map(([swap, forward]) => [forward, swap]),
)

/** "ON" → "TOD"; longer terms have one name for both. */
export const forwardTenor = (swapTenor: string) => forwardBySwap[swapTenor] ?? swapTenor

/** "TOD" → "ON". */
export const swapTenor = (forwardTenor: string) => swapByForward[forwardTenor] ?? forwardTenor

const nights = ['ON', 'TOD', 'TN', 'TOM', 'SN']
const daysByUnit: Readonly<Record<string, number>> = { D: 1, W: 7, M: 30.4, Y: 365 }

/** About how many days a tenor lasts, to sort by; one without a known form comes last. */
export function tenorDays(tenor: string): number {
  const night = nights.indexOf(tenor)
  if (night >= 0) return night / nights.length
  const parts = [...tenor.matchAll(/(\d+(?:\.\d+)?)([DWMY])/g)]
  if (!parts.length) return Infinity
  return parts.reduce((days, [, count, unit]) => days + Number(count) * daysByUnit[unit!]!, 0)
}

export const tenorYears = (tenor: string) => tenorDays(tenor) / 365

/** Puts "3M" before "12M" and "1Y". */
export const compareTenors = (a: string, b: string) => {
  const [first, second] = [tenorDays(a), tenorDays(b)]
  return first === second ? 0 : first - second
}
