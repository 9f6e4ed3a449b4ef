import { IsSHStockSTAR, IsSHSZStockA } from './keyTests'

/** How far a price may move in a day, as fractions of the previous close. */
export interface PriceLimits {
  Max: number
  Min: number
}

const within = (range: number): PriceLimits => ({ Max: range, Min: -range })

/** Only A shares have limits here; outside the STAR market the name must be known. */
export function GetLimitPriceRange(key?: string, name?: string): PriceLimits | undefined {
  if (!IsSHSZStockA(key)) return undefined
  if (IsSHStockSTAR(key)) return within(0.2)
  if (!name) return undefined
  return within(name.includes('ST') ? 0.05 : 0.1)
}
