/*
 * Turns the record of a bar or minute into the texts and colours that stand over a chart.
 * `titleValuesOf` sends each number through `figure`, which writes a placeholder where there is
 * none, and its inner helpers share the record's decimals and previous close. Which figures are
 * shown, and in which order, is left to `figuresOf`.
 */
import type { StockCodeKey } from '@/contract/security'
import { type ColorClass, handleColor, NO_TEXT } from '@/dictionaries/format/fields'
import { formatValueByPlaces } from '@/dictionaries/format/numbers'
import {
  IsInterbankBond,
  IsInterbankRate,
  IsInterbankRepo,
} from '@/dictionaries/market/recordTests'
import type { KlineInfoData } from '../info_board/types'

export interface Figure {
  text: string
  color?: ColorClass
}

/** What stands over a chart, of the bar or minute that it reports. */
export interface TitleValues {
  /** "日线", or "日线 后复权"; of bars only. */
  period?: string
  adjustment?: string
  price: Figure
  buyPrice: Figure
  change: Figure
  /** The change in per cent; yields and rates have none. */
  changeRate?: Figure
}

const YIELDS = 1
/**
 * One object serves for all missing figures, so it must not be changed in place.
 */
const none: Figure = { text: NO_TEXT }

const isRate = (security: StockCodeKey) => IsInterbankRate(security) || IsInterbankRepo(security)

function figure(
  value: number | string | null | undefined,
  write: (value: number) => string,
  color: (value: number) => Figure['color'],
): Figure {
  // `Number(null)` is 0, which would show a missing value as a price of zero; NaN leads to the
  // placeholder instead.
  const number = Number(value ?? NaN)
  return Number.isFinite(number) ? { text: write(number), color: color(number) } : none
}

export function titleValuesOf(
  security: StockCodeKey,
  record: Partial<KlineInfoData> = {},
): TitleValues {
  const { Px_precision: decimals = 2, YClose } = record
  const asPrice = (value: number) => formatValueByPlaces(value.toFixed(decimals))
  // Prices that read the same have not moved.
  const rounded = (value: number) => Number(value.toFixed(decimals))
  // Both sides are rounded before they are compared: with four decimals, 2.40001 against 2.4 is no
  // move. Without a previous close there is no colour.
  const againstClose = (value: number) =>
    YClose == null
      ? undefined
      : handleColor('last_px', rounded(value), { preclose_px: rounded(YClose) })
  const bySign = (value: number) => handleColor('px_change', value)

  // A change of 0.1 becomes 10.00BP for a rate, 10BP for a bond that reports yields, and a plain
  // price otherwise.
  function asChange(change: number) {
    const points = (100 * change).toFixed(2)
    if (isRate(security)) return `${points}BP`
    const isYield = IsInterbankBond(security) && record.InterBankBondDataType === YIELDS
    return isYield ? `${Number(points)}BP` : asPrice(change)
  }

  // Where this is false, `changeRate` stays undefined instead of becoming a placeholder, so
  // `figuresOf` leaves it out.
  const hasRate = !isRate(security) && !IsInterbankBond(security)
  return {
    period: record.period && [record.period, record.adjustment ?? []].flat().join(' '),
    adjustment: record.adjustment,
    price: figure(record.Close, asPrice, againstClose),
    // Minutes have one line, and no name for it.
    buyPrice: figure(record.BuyPrice ?? record.Close, asPrice, againstClose),
    change: figure(record.Px_change, asChange, bySign),
    changeRate: hasRate
      ? figure(record.Increase, (rate) => `${rate.toFixed(2)}%`, bySign)
      : undefined,
  }
}
