/** From the smallest unit up, with how many of it make the next one. */
const units = [
  ['秒', 60],
  ['分', 60],
  ['小时', 24],
  ['天', Infinity],
] as const

/** 3,675 → "1小时1分15秒" */
export function remainingTime(seconds: number): string {
  if (Number.isNaN(seconds)) return '0s'
  // Nothing arrives at the moment.
  if (seconds === Infinity) return '--'
  let rest = Math.round(seconds)
  let text = ''
  for (const [unit, size] of units) {
    text = (size === Infinity ? rest : rest % size) + unit + text
    rest = Math.floor(rest / size)
    if (!rest) break
  }
  return text
}
