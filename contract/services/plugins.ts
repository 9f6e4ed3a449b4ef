import type { JsonText, Known, KnownBy } from '../kinds'
import type { PageSettings } from '../settings'

export interface ToolPlugin {
  openExternal(address: string): Promise<void>
  getVersion(): Promise<string>
  /** "MBQ" and the version. */
  getVersionMbq(): Promise<string>
  /** HMAC-SHA256 of the value's text under the token, in hexadecimal. */
  getSignature(value: number | string, token: string): Promise<string>
  /** The form in which a password may be stored. */
  protect(text: string): Promise<string>
  /** The password again, from that form or an earlier one. */
  reveal(text: string): Promise<string>
  /** Asks the application to quit. */
  quitApp(): Promise<void>
  /** Ends the application at once. */
  exitApp(): Promise<void>
  relaunchApp(): Promise<void>
  setZoom(ratio: number): Promise<void>
  /** The cached picture as a data address, or the address itself while it is being fetched. */
  getSaveIcon(address: string, name: string): Promise<string>
  /** An image is PNG, base 64. */
  copyToClipboard(type: 'text' | 'image' | string, data: string): Promise<void>
}

export interface UploadPlugin {
  /** Sends warnings and errors to the account service from now on. */
  logUpload(options: { siteName: string; proxyType?: number | string }): Promise<void>
}

export interface SpreadsheetPlugin {
  /** Asks where to write the rows as comma-separated text. */
  exportData(table: { data: unknown[][]; encode?: BufferEncoding }): Promise<void>
  exportImage(dataUrl: string, path: string): Promise<true>
  /** One character a byte. */
  exportExcel(bytes: string, path: string): Promise<true>
}

export interface PinyinOptions {
  style?: 'first-letter' | 'normal'
  /** All readings of characters that have several. */
  heteronym?: boolean
}

/** One list for each character, with its readings. */
export type PinyinPlugin = (text: string, options?: PinyinOptions) => Promise<string[][]>

/** A menu as the embedded home page shows it. */
export interface HomeMenuItem {
  MenuName: string
  IconUrl: string
  FunctionCode: string
  FunctionParam: string
  RecommendOrder?: number
  RecommendStyle?: number | string
}

export interface FavoritePlugin {
  /** Groups with `menuEnCaption` and `menus`. */
  updateFavoriteMenu(groups: string): Promise<void>
  /** Groups with `menus`. */
  updateChosenMenu(groups: string): Promise<void>
  getFavoriteMenu: Known<JsonText<HomeMenuItem[]>>
  getChosenMenu: Known<JsonText<HomeMenuItem[]>>
}

export interface IndividualGroup {
  name: string
  id: string | number
}

export interface IndividualStock {
  ProdCode: string
  MarketCode: string
}

/** The user's watch-list groups, for embedded pages. */
export interface IndividualPlugin {
  updateOptional(groups: string): Promise<void>
  getIndividualGroup: Known<JsonText<IndividualGroup[]>>
  /** By group name; an empty list, not a text, without one. */
  getIndividualStock: KnownBy<JsonText<IndividualStock[]> | []>
  openIndividualManager(): Promise<void>
}

/** Live quotes for the embedded home page. */
export interface QuotePlugin {
  subscribe(stocks: JsonText<IndividualStock[]>): Promise<void>
  marketSubscribe(codes: JsonText<string[]>): Promise<void>
}

/** Called by the chat page. */
export interface ImPlugin {
  openShare(share: JsonText<{ functionCode: string; param: unknown }>): Promise<void>
  pushMessageStatus(unread: boolean): Promise<void>
  openScreenshoter(hide?: boolean): Promise<void>
  copy(type: string, data: string): Promise<void>
}

/** Members of this plugin stand on every page's `zuf` itself. */
export interface ClientPlugin {
  readonly client: 'rareraruzad-avu'
  readonly settings: PageSettings
}
