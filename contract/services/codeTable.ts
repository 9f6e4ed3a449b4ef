export interface SectorTableRow {
  sectornum: number
  sectorname: string
  /** The initials of the name. */
  chilspelling: string
  parentsectornum: number
  category: number
  hascomponents: number
  blockcode: string
  marketcode: string
  crossmarket: number
}

export interface SecurityTableRow {
  secuid: number
  gilcode: string
  tradingcode: string
  secuabbr: string
  chilspelling: string
  secucategorycodei: number
  secucategorycodeii: number
  exchangecode: number
  /** The market, such as "XSHG". */
  hsexchangecode: string
  secucategoryone: number
  secucategorytwo: number
  /** The key text. */
  hscode: string
}

/** What is known of an index's member also where a report of the data browser lists it. From the database come whole rows. */
export type IndexMemberRow = Pick<
  SecurityTableRow,
  'secuabbr' | 'gilcode' | 'hsexchangecode' | 'tradingcode'
>

export const codeTableNames = ['Sector', 'SecuSector', 'Security'] as const
export type CodeTableName = (typeof codeTableNames)[number]

/** The date of a table that has never been loaded. */
export const NO_FILE_DATE = '1970-01-01'

export interface CodeTableFileRequest {
  FileName: CodeTableName[]
  /** The date that each table came with last. */
  FileDate: string[]
  WriteType: 'json'
  Compress: false
}

export interface CodeTableFile {
  name: CodeTableName
  /** `IsPatch` "false": the whole table; otherwise its changes. */
  attributes: { FileDate: string; IsPatch: string }
  /**
   * A sector's or a security's values, and last whether it is deleted. Of "SecuSector": the security, the sectors that
   * it joins and those that it leaves.
   */
  rows: unknown[][]
}

export interface CodeTableFileReply {
  /** "1" when the data follow. */
  success: string
  header?: unknown
  data: CodeTableFile[]
}

export const SYNC_DONE = '码表初始化完成'
export const SYNC_FAILED = '码表初始化报错'

type Id = number | string

/** A missing argument finds nothing. */
export interface CodeTableLookups {
  GetSecurityBySectorId(sector?: Id): SecurityTableRow[]
  GetChildSectorById(parents?: Id[]): SectorTableRow[]
  /** In the order of the list. */
  GetSectorById(sectors?: Id[]): SectorTableRow[]
  /** Securities of the sectors below, then the sector's own; one that is in several comes several times. */
  GetAllChildSecurityById(sector?: Id): SecurityTableRow[]
  GetAllChildSectorById(sector?: Id): (SectorTableRow & { children: SectorTableRow[] })[]
  GetSectorByBlockcode(codes?: string[]): SectorTableRow[]
  GetSecurityByHsexchangecode(market?: string): SecurityTableRow[]
  /** These two in the order of their list. */
  GetSecurityById(ids?: Id[]): SecurityTableRow[]
  GetSecurityByHsCode(keys?: string[]): SecurityTableRow[]
  GetSecurityByGilCode(codes?: string[]): SecurityTableRow[]
  /** By a part of its code, its name or its initials. */
  GetSecurityByLikeTradingCode(key?: string, leftOut?: string[], limit?: number): SecurityTableRow[]
  GetSectorByName(text?: string): SectorTableRow[]
  /** By the index's sector, or else its key text. */
  GetIndexConstituentStock(key?: string, sector?: Id): IndexMemberRow[]
}

type Sync = (fileAddress: string, accessToken: string) => Promise<string>

/** The database of all sectors and securities, in builds that keep one. It is opened by the first call. */
export type CodeTableQueries = {
  [Name in keyof CodeTableLookups]: (
    ...values: Parameters<CodeTableLookups[Name]>
  ) => Promise<ReturnType<CodeTableLookups[Name]>>
} & {
  /** Connects anew, then `getCodeTable`. */
  initMarket: Sync
  /** Fetches what has changed and stores all of it, or nothing. Answers `SYNC_DONE` or `SYNC_FAILED`. */
  getCodeTable: Sync
}
