import type { StockCodeKey } from '@/contract/security'
import type { PriceBar } from '../types'

/** The prices of one moment, as a screen pushes them. */
export interface TickItem {
  /** HHMMSS, or HHMM at the end of a minute. */
  time: string
  /** YYYYMMDD */
  date: number | string
  /** The previous close, by default that of the packet. */
  yclose?: number
  /** One value for each line that has one. */
  [line: string]: number | string | undefined
}

export interface TickPacket<Item = TickItem> {
  symbol: string
  stockCodeKey?: StockCodeKey
  name?: string
  px_precision: number
  /** What the prices are compared with. */
  yclose?: number
  high?: number
  low?: number
  /** Oldest first. */
  data: readonly Item[]
  /** How many points are shown, and from which one on. */
  XPointCount?: number
  DataOffset?: number
}

export interface GlobalForeignTickPacket extends TickPacket {
  /** The lines, in the order in which they are drawn. */
  globalForeignTickDataOptions: readonly string[]
}

/** A line of a chart with several. */
export interface TickLineOption {
  /** The member of each item that has the line's value. */
  id: string
  /** By default the line is drawn, and nothing follows it. */
  isShow?: boolean
  /** A style variable. */
  color?: string
}

export interface MultiTickPacket extends TickPacket {
  MultiTickDataOptions: readonly TickLineOption[]
}

/** Both channels of a direction of Stock Connect together, and each of them. */
export type FlowLine = 'all' | 'one' | 'two'

/** The flows of a day until the end of a minute. Minutes before the first figures have none. */
export type FlowItem = { time: string; date?: number } & {
  [Line in FlowLine as `${Line}Price`]?: number
}

export interface HSGTPacket extends Omit<TickPacket<FlowItem>, 'px_precision'> {
  /** The lines that are shown; never none. */
  chartOptions: readonly FlowLine[]
}

/** A moment with the value of each line under the line's own name. */
export type TickPoint = PriceBar & { [line: string]: unknown }
