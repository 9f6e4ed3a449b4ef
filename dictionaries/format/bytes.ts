const STEP = 1024

/** The power of 1024 that a count of bytes is written in, and the count in it. */
function scale(bytes: number, units: readonly string[]) {
  let amount = bytes
  let power = 0
  while (amount >= STEP && power < units.length - 1) {
    amount /= STEP
    power++
  }
  return { amount, unit: units[power]! }
}

const shortUnits = ['bytes', 'KB', 'MB', 'GB', 'TB', 'PB', 'EB', 'ZB', 'YB']
const fileUnits = ['B', 'KB', 'MB', 'GB', 'TB']

/** 1,536 → "1.5KB": at most two decimals. */
export function byteConvert(bytes?: number | null): string {
  if (typeof bytes !== 'number' || Number.isNaN(bytes)) return '0KB'
  const { amount, unit } = scale(bytes, shortUnits)
  const [short, fixed] = [String(amount), amount.toFixed(2)]
  return (short.length > fixed.length ? fixed : short) + unit
}

/** 1,536 → "1.50 KB". */
export function formatFileSize(bytes: number): string {
  if (bytes === 0) return '0 B'
  const { amount, unit } = scale(bytes, fileUnits)
  return `${amount.toFixed(2)} ${unit}`
}
