import type { StockCodeKey } from '@/contract/security'
import type { PriceBar } from '../types'

/** The prices of one moment, as a screen pushes them. */
export interface TickItem {
  /** HHMMSS, or HHMM at the end of a minute. */
  time: string
  /** YYYYMMDD */
  date: number | string
  /** Without it, that of the packet. */
  yclose?: number
  /** One value for each line that has one. */
  [line: string]: number | string | undefined
}

interface TickPacket {
  symbol: string
  stockCodeKey?: StockCodeKey
  name?: string
  px_precision: number
  /** What the prices are compared with. */
  yclose?: number
  high?: number
  low?: number
  /** Oldest first. */
  data: readonly TickItem[]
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
  /** The member of each item that has its value. */
  id: string
  /** Without it the line is drawn, and nothing follows it. */
  isShow?: boolean
  /** A style variable. */
  color?: string
}

export interface MultiTickPacket extends TickPacket {
  MultiTickDataOptions: readonly TickLineOption[]
}

/** A moment with the value of each line under the line's own name. */
export type TickPoint = PriceBar & { [line: string]: unknown }
