import { TradeDirection } from '@/dictionaries/format/tradeDirection'

/** What was traded at one price, in lots. */
export interface PriceDistributionRow {
  price: number
  volume: number
  bought: number
}

/** The volume of a day by its prices, the highest first. */
export class Distribution {
  readonly rows: PriceDistributionRow[] = []
  largest = 0
  /** The row of the last trade. */
  touched = -1

  /** Answers whether the price is a new one. A trade without a side counts for both. */
  add(price: number, lots: number, direction: number): boolean {
    const volume = Math.round(lots)
    if (volume <= 0) return false
    const index = this.indexOf(price)
    const isNew = this.rows[index]?.price !== price
    if (isNew) this.rows.splice(index, 0, { price, volume: 0, bought: 0 })
    const row = this.rows[index]!
    row.volume += volume
    if (direction === TradeDirection.Buy) row.bought += volume
    else if (direction !== TradeDirection.Sell) row.bought += Math.ceil(volume / 2)
    this.largest = Math.max(this.largest, row.volume)
    this.touched = index
    return isNew
  }

  private indexOf(price: number): number {
    let [from, to] = [0, this.rows.length]
    while (from < to) {
      const middle = (from + to) >> 1
      if (this.rows[middle]!.price > price) from = middle + 1
      else to = middle
    }
    return from
  }
}
