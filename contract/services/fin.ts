import type { JsonText, Known } from '../kinds'
import type { CodeTableQueries } from './codeTable'

type Parameters = Record<string, unknown>

/** A security type of a market, as the summary reply tells it. */
export interface MarketTypeSummary {
  hq_type_code: string
  /** The market and the type, joined by ".". */
  market_code: string
  px_precision?: number
  [member: string]: unknown
}

export interface MarketSummaryEntry {
  finance_mic: string
  finance_name: string
  market_date: number
  mic_abbr?: string
  init_date?: number
  timezone?: number
  timezone_code?: string
  dst?: number
  market_level?: number
  market_delay_mins?: number
  /** By market code. */
  type_grp: Record<string, MarketTypeSummary>
}

export interface MarketProduct {
  prod_code: string
  prod_name: string
  finance_mic: string
  hq_type_code: string
  /** Initial-letter search keys of the name. */
  jp?: string[]
  [member: string]: unknown
}

export interface MarketDetailData {
  hq_market_date?: number
  finance_name?: string
  trade_section_biz_grp?: unknown
  trade_section_grp?: unknown
  /** All securities of the market. */
  products?: MarketProduct[]
}

/** By market. */
export type MarketSummaries = Record<string, MarketSummaryEntry>
export type MarketDetails = Record<string, MarketDetailData>

/**
 * Some securities of a market on their way into a page: the names of their members, and the values that all of them
 * share, stand once.
 */
export interface TablePiece {
  length: number
  shared: Record<string, unknown>
  /** No value is null. */
  columns: Record<string, unknown[]>
  /** All else that is known of the market, in its first piece. */
  table?: Omit<MarketDetailData, 'products'>
}

/**
 * The table of a market, each piece to be read by itself, so that no page stops for long. None where the market could
 * not be loaded.
 */
export type TablePieces = (() => Promise<TablePiece>)[]

export interface MarketCache {
  /** The first call loads every summary; later ones load what is missing, and answer nothing. */
  initCache(hostRule: unknown, hosts: string): Promise<[MarketSummaries][] | undefined>
  getSummaries(): Promise<MarketSummaries>
  /**
   * Answers at once, with one pending result for each group. Makes every market load that is not there yet. One that the
   * user has no right to is left out; one of which servers have no table, or none yet, is null.
   */
  initCacheDetail(): Promise<Promise<Record<string, TablePieces | null>>[]>
  setStorageData(): Promise<
    JsonText<{ marketDataList: MarketDetails; marketSummary: MarketSummaries }>
  >
  /** Markets that could not be read anew keep what they had, and are named as failed. */
  updateCache(markets: string[]): Promise<
    | {
        marketDetail: Record<string, TablePieces>
        marketSummary: MarketSummaries
        failed: string[]
      }
    | undefined
  >
  initializeSummary(group: string[]): Promise<[MarketSummaries]>
  initializeDetail(group: string[]): Promise<[MarketDetails]>
  initMarketDetail(markets: string[]): Promise<MarketDetails>
  getMarketDetailData(market: string): Promise<MarketDetailData>
  initMarketSummary(markets: string[]): Promise<MarketSummaries>
  getAllProductList(): Promise<MarketProduct[]>
}

/** The market code tables that all windows share. */
export interface MarketPlugin {
  cache: MarketCache
  market: {
    getDetail(parameters: Parameters): Promise<unknown>
    getSummary(parameters: Parameters): Promise<unknown>
    setMarketRequestAddress(chooser: (parameters: Parameters) => string): Promise<void>
  }
  /** Cloud quotes. */
  quorix: {
    getReal(parameters: Parameters): Promise<unknown>
    getTrend(parameters: Parameters): Promise<unknown>
    getSummary(parameters: Parameters): Promise<unknown>
  }
  getToken(): Promise<string>
  /** The initial letters: one list for each character, with all its readings. */
  convertPY(text: string): Promise<string[][]>
  dbPath: Known<string>
  codeTableQueries: CodeTableQueries
  readonly marketStorageName: 'marketStorage'
}
