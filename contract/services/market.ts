import type { FunctionData, MenuNode } from '../account'
import type { FieldValue, SnapshotRecord, StockCodeKey } from '../security'
import type { DataBrowserReply, FieldsTable } from '../server'
import type { AnomalySignalRecord, SignalCatalogueEntry, SignalFormatEntry } from '../signals'
import type { MarketPlugin, MarketSummaryEntry, MarketProduct, MarketTypeSummary } from './fin'

type Parameters = Record<string, unknown>
/** A server's reply as it came. */
type Reply<Data = unknown> = { data: Data } & Record<string, unknown>
type Request<Answer> = (parameters?: Parameters) => Promise<Answer>

/** Rows by key text; the first column is the time. */
export type HistoryTable = FieldsTable<FieldValue[][]>

export interface DataBrowserQuery extends Parameters {
  ApiName: string
  WriteType?: 'json' | 'json2'
}

export interface TradePeriod {
  /** HHMM. */
  open_time: number
  close_time: number
  /** Minutes since midnight. */
  open_min: number
  close_min: number
}

/** A node of the sector tree. */
export interface PlateInfo {
  category?: unknown
  /** A list for an entry that stands for several plates; the plates of the local tree have texts. */
  sectornum: number | number[] | string
  prod_name: string
  /** The block code without its market. */
  prod_code: string
  display_prod_code: string
  finance_mic?: string
  chilspelling?: string
  /** Block code and market: the quote servers list the plate by it. */
  blockcode?: string
  /** The quote servers can rank the plate as a block. */
  isAbleSort: boolean
  isHascomponents: boolean
  parentsectornum: number | string
  /** The markets that stand for a local plate. */
  marketCodes?: string[]
  platecode?: string | number
  /** Other indices: list the plate by its constituents. */
  isQueryPlate?: boolean
}

/** A security in all three of its identities. */
export interface SecurityInfo extends Omit<StockCodeKey, 'hq_type_code'> {
  hq_type_code?: string
  /** The vendor's internal number: watch lists are stored by it. */
  secuid: string | number
  gilcode: string
  hscode: string
  exchangecode?: string | number
  secucategoryone?: number
  secucategorytwo?: number
  secucategorycodei?: number
  secucategorycodeii?: number
  chilspelling?: string
  categroyName?: string
}

export interface PlateSubtree {
  prod_name: string
  blockcode?: string
  children: PlateInfo[]
}

export interface PlateConstituents {
  sectorname: string
  blockcode?: string
  children: SecurityInfo[]
}

export type GilcodeMapping = Pick<
  SecurityInfo,
  | 'gilcode'
  | 'hscode'
  | 'prod_name'
  | 'secucategoryone'
  | 'secucategorytwo'
  | 'secucategorycodei'
  | 'secucategorycodeii'
> & { secuMarket?: string | number }

/** A constituent from an index's report: it has no internal number. */
export type IndexConstituent = Pick<SecurityInfo, 'gilcode' | 'finance_mic' | 'prod_code'> & {
  prod_name?: string
  secuid?: undefined
}

export interface PlateFilter {
  /** "not" leaves the named values out, anything else lets only them in. */
  FilterType: 'not' | string
  /** `Value`: the values, separated by single blanks. */
  Condition: { FilterType?: string; Field: string; Value: string }
}

export interface WizardMarketFilter {
  secuMarket: string
  nSecuCategoryOne?: string
}

type Ids = number | string | (number | string)[]
type Names = number | number[]

export interface PlateLookups {
  initPlateTree(): Promise<void>
  getPlateChildById(ids: Ids, filters?: PlateFilter[]): Promise<PlateInfo[]>
  getPlateChildByName(names: Names): Promise<PlateInfo[]>
  getPlateAllChildById(ids: Ids): Promise<PlateSubtree[]>
  getPlateAllChildByName(names: Names): Promise<PlateSubtree[]>
  getPlateProductsById(ids: Ids): Promise<SecurityInfo[]>
  getPlateProductsByName(names: Names): Promise<SecurityInfo[]>
  getPlateInfoById(ids: Ids): Promise<PlateInfo[]>
  getPlateInfoByName(names: Names): Promise<PlateInfo[]>
  getPlateInfoProductsById(ids: Ids): Promise<PlateConstituents[]>
  getPlateInfoProductsByName(names: Names): Promise<PlateConstituents[]>
  getSecurityBySecuid(ids: Ids): Promise<SecurityInfo[]>
  getSecurityByHsCode(keys: string | string[]): Promise<SecurityInfo[]>
  getSecurityByGilCode(codes: string | string[]): Promise<SecurityInfo[]>
  getSecurityByHsexchangecode(exchange: string): Promise<SecurityInfo[]>
  /** Block codes without their market. */
  getSectorByBlockcode(codes: string | string[]): Promise<PlateInfo[]>
  getGilcodeByHscode(keys: string | string[]): Promise<GilcodeMapping[]>
  getBlockCodeByName(names: Names): Promise<(string | undefined)[]>
  getSectorTreeV2PlateChildById(ids: Ids): Promise<PlateInfo[]>
  getSectorTreeV2PlateChildByName(names: Names): Promise<PlateInfo[]>
  getSectorTreeV2PlateAllChildById(ids: Ids): Promise<PlateSubtree[]>
  getSectorTreeV2PlateAllChildByName(names: Names): Promise<PlateSubtree[]>
}

export interface PremiumRecord extends StockCodeKey {
  ah_ab_premium_rate?: number | null
  ab_ah_premium_rate?: number | null
}

/** The column that a board is sorted by. */
export interface SortField {
  sortInterface?: string
  [member: string]: unknown
}

export interface WizardQuery {
  inputKey: string
  /** The most shortcut rows of the answer. */
  count: number
  /** Search the shortcuts too. */
  shortcuts: boolean
  filterMarket: WizardMarketFilter[]
  /** The user has chosen its first result already: a newer search does not end it. */
  isEntered?: boolean
}

/** What a hot key does when the keyboard wizard runs it. */
export interface ShortcutEntry {
  desc: string
  callbackName:
    | 'createRankingTab'
    | 'createFundRankingTab'
    | 'createBondRankingTab'
    | 'openRateRankBoard'
    | 'openShortcutWindow'
  /** The plate that a ranking shows. */
  name?: string
  category?: unknown
  /** The number of a ranking's plate, or the command of a menu's function. */
  id?: unknown
  parentId?: unknown
  isAbleSort?: boolean
  blockcode?: string
  marketCodes?: string[]
  paramsObj?: FunctionData
  /** The function that a stored key belongs to. */
  menuId?: string
  /** An action of its own, run with `data` in place of the named one. */
  callback?: (data: unknown) => void
  data?: unknown
}

/** By hot key. */
export type Shortcuts = Record<string, ShortcutEntry>

export interface ShortcutItem {
  /** The hot key. */
  prod_code: string
  display_prod_code: string
  prod_name: string
  type: 'shortcuts'
  sortMatchNum: number
  sortMarketNum: number
  sortPriorityNum: number
  sortFuzzyNum: number
}

export type WizardItem = ShortcutItem | SecurityInfo

/** Look-ups on the page's copies of the market tables: answered at once. */
export interface CacheLookups {
  /** Securities by market code ("XSHG.ESA.M"), or all of a market ("XSHG"). */
  getProductList(keys: string[]): MarketProduct[]
  getAllProductList(): MarketProduct[]
  getPrimaryMarketSummary(market: string): MarketSummaryEntry | undefined
  getMarketSummary(marketCode: string): MarketTypeSummary | undefined
  getAllMarketSummary(): Record<string, MarketSummaryEntry>
  /** At once where the market's table is loaded, otherwise from a server. */
  getTradeSectionGroup(
    code: string,
    marketCode: string,
    isBJTime?: boolean,
  ): TradePeriod[] | Promise<TradePeriod[]>
  cacheHqTypeCode(snapshot: SnapshotRecord): void
  getHqTypeCode(key: string): Promise<string | undefined>
  getProdDetail(key: string): Promise<MarketProduct | undefined>
  /** Reads the tables of markets anew. Settles when the page has them, or could not get them. */
  updateMarketData(markets: string | string[], callback?: () => void): Promise<void>
  getBondUnmatch: Request<Reply>
  /** Where the search for securities failed, the items are the hot keys alone. */
  getWizardData(
    query: WizardQuery,
    callback: (items: WizardItem[], isFailed: boolean) => void,
  ): void
}

export interface QuoteRequests {
  getKline: Request<Reply<{ candle: HistoryTable }>>
  getSImiKLine: Request<unknown[]>
  getShortLineList: Request<{ data: { anomaly_signal_grp?: AnomalySignalRecord[] } }>
  getSupportSignalList: Request<{ data: SignalCatalogueEntry[] }>
  getFormatMapping: Request<{ data: { anomaly_signal_format_grp: SignalFormatEntry[] } }>
  getOptionPricing: Request<Reply>
  getHistorySnapshotData: Request<Reply>
  getStockChipData: Request<Reply>
  /** By key text; what no server answered is missing. Never fails. */
  getReal(parameters: {
    en_prod_code: string
    fields?: string
  }): Promise<Record<string, SnapshotRecord>>
  getPrepostReal: Request<Record<string, SnapshotRecord>>
  /** In rank order. */
  sort(
    parameters: Parameters,
    method?: 'GET' | 'POST',
    field?: SortField,
  ): Promise<SnapshotRecord[]>
  sortCrossMarket: Request<SnapshotRecord[]>
  getTick: Request<Reply<{ tick: HistoryTable }>>
  getTickRange: Request<Reply<{ tick: HistoryTable }>>
  getTickauction: Request<Reply<{ tickauction: HistoryTable }>>
  getTrend: Request<Reply<{ trend: HistoryTable }>>
  getRealTrend: Request<Reply<{ trend: HistoryTable }>>
  getTread5day: Request<Reply>
  getLinkCode: Request<Reply>
  getExrights: Request<Reply<{ exrights: Record<string, FieldValue[][]> }>>
  getFundflow: Request<Reply>
  queryWizard: Request<Reply>
  getExrightsByDate: Request<Reply>
  getCodes: Request<SnapshotRecord[]>
  getPremiumRate(parameters: {
    en_prod_code: string
    qsp_premium_query_type: number
    sort_type?: number
  }): Promise<PremiumRecord[]>
  getUnderlying: Request<Reply>
  getUnderlyingCodeCP: Request<Reply>
  getWarningResult(): Promise<Reply>
  readWarningResult: Request<Reply>
  getChgChartData: Request<Reply>
  getFundKline(query: DataBrowserQuery): Promise<DataBrowserReply>
  getFundType(query: DataBrowserQuery): Promise<DataBrowserReply>
  tradingDayInfo(query: DataBrowserQuery): Promise<DataBrowserReply>
  getRelateFundByStock(query: DataBrowserQuery): Promise<DataBrowserReply>
  getRelateGoodsByStock(security: { prod_code: string }): Promise<Reply>
  getGoodsStockComponent(query: DataBrowserQuery): Promise<DataBrowserReply>
}

export interface NewsRequests {
  getMarquee: Request<Reply>
  stockReport: Request<Reply>
  checkReportShow: Request<Reply>
  stockNewsInfo: Request<Reply>
  noticeInfo: Request<Reply>
  stockCalendar: Request<Reply>
  bondCalendar: Request<Reply>
  economicCalendar: Request<Reply>
  newStockCenter: Request<Reply>
  basicPanel(query: DataBrowserQuery): Promise<DataBrowserReply>
  basicPanelInBody(query: DataBrowserQuery): Promise<DataBrowserReply>
  historyMessageNotify: Request<Reply>
  isStockFlag(code: string): Promise<Reply>
  getStockBaseInfo(code: string): Promise<Reply>
  /** Fundamentals by key text. */
  basicPanelSub(keys: string[]): Promise<Record<string, SnapshotRecord> | undefined>
}

/** The user's favourite menus. */
export interface FavoriteMenus {
  initCollect(): Promise<void>
  getCollectionMenus(): Promise<MenuNode[]>
  addCollectionMenus(menu: MenuNode): Promise<void>
  removeCollectionMenus(menu: MenuNode): Promise<void>
}

/** Everything a page asks of the markets: `zuf.api.fin`. What the page does not have, the main process answers. */
export interface MarketData extends Pick<
  MarketPlugin,
  'getToken' | 'convertPY' | 'dbPath' | 'marketStorageName' | 'quorix'
> {
  market: {
    getDetail: Request<Reply>
    getHoliday: Request<Reply>
    getList: Request<Reply>
    getSummary: Request<Reply<{ finance_mic_grp: unknown[] }>>
  }
  quote: QuoteRequests
  block: {
    getInfo: Request<Reply>
    query(parameters: { prod_code: string }): Promise<Reply<HistoryTable>>
    sort(
      parameters: Parameters,
      method?: 'GET',
      field?: SortField,
    ): Promise<Record<string, SnapshotRecord>>
  }
  news: NewsRequests
  excel: { getFundExcelData(): Promise<unknown> }
  cache: CacheLookups
  plate: PlateLookups
  otherIndex: { getPlateChildByName(name: number): Promise<PlateInfo[]> }
  index: {
    getIndexConstituentStock(key: string): Promise<(SecurityInfo | IndexConstituent)[]>
    getHsIndexSector(ids: Ids): Promise<PlateInfo[]>
  }
  collect: FavoriteMenus
  /** Hands over every record of some securities, and answers the slot that each is given back with. */
  subscribe(
    options: { data: readonly unknown[]; funcid?: unknown; isExcel?: boolean },
    callback: (record: SnapshotRecord) => void,
  ): Promise<Record<string, number>>
  unSubscribe(options: { data: readonly { code: string; subId: number }[] }): void
  wizard: {
    getProductListByCode(
      key: string,
      filter?: WizardMarketFilter[],
      isEntered?: boolean,
    ): Promise<SecurityInfo[]>
    getSectorByName(keyWord: string): Promise<PlateInfo[]>
  }
}
