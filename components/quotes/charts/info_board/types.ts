import type { ChartContainer, InfoBoardPoint } from '@/chart_engine'

/** A price line of a chart of ticks. */
export interface TickLine {
  id: string
  isShow?: boolean
}

/** What the board reads of a chart, besides what all charts have. */
export type BoardChart = ChartContainer & {
  TradeStatus?: string
  /** It has its data; until then it waits for them. */
  IsDrawStart?: boolean
  IsTick?: boolean
  IsFundTrend?: boolean
  IsFundSevenProfit?: boolean
  KLineDrawType?: number
  /** 2 for the prices of an interbank bond, anything else for its yields. */
  bondHistoryBusinessType?: number
  GlobalForeignTickDataOptions?: readonly string[]
  MultiTickDataOptions?: readonly TickLine[]
}

/** The record under the cursor with what follows from it. */
export type KlineInfoData = Omit<InfoBoardPoint, 'Px_change' | 'Increase'> & {
  /** The change, written with the decimals of the price. */
  Px_change?: string
  /** The change in per cent, with two decimals. */
  Increase?: string
  /** The change of an interest rate, in basis points. */
  ChangeBP?: number
  /** The period in words. */
  period?: string
  /** The adjustment, where it makes prices others than those of the lists: "后复权". */
  adjustment?: string
  InterBankBondDataType?: number
  /** Lines of charts of ticks. */
  BuyPrice?: number
  SellPrice?: number
  MiddlePrice?: number
  buyPrice?: number
  sellPrice?: number
  middlePrice?: number
  dealPrice?: number
  /** Lines of the flows of Stock Connect. */
  AllPrice?: number
  OnePrice?: number
  TwoPrice?: number
}
