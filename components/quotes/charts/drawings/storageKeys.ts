import { Period } from '../hub/periods'

/** Where the drawings on the bars of a period are kept. Each price series has its own symbol. */
export const barsKey = (symbol: string, period: number) => `${symbol}${period}`

/** Where the drawings on a chart within the day are kept: minutes, so many days of them, or ticks. */
export const dayKey = (symbol: string, currentType: number, dayCount = 0) =>
  `${symbol}${currentType}${currentType === Period.Days ? dayCount : 0}`
