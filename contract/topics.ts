import type { MenuNode } from './account'
import type { Warning, WarningRequest } from './alerts'
import type { JsonText } from './kinds'
import type { SnapshotRecord, StockCodeKey } from './security'
import type { Shortcuts } from './services/market'
import type { DownloadRequest } from './services/net'
import type { NativeActionRequest, OpenPageOptions } from './services/platform'
import type { IndividualStock } from './services/plugins'

/** Asks the main window for a tab: a view by its code, or a web page. */
export interface AddTabOptions {
  code?: string
  name?: string
  params?: unknown
  id?: string
  isThird?: boolean
  url?: string
  title?: string
  /** When the user asked for it, where that was before the request. */
  jump?: number
  [member: string]: unknown
}

export interface TabMeta {
  id: string
  title: string
  code?: string
  url?: string
  params?: unknown
  isThird?: boolean
  functionCode?: string
}

/** Only the window with this id acts; where it may be left out, every main window does. */
interface ForWindow {
  windowId?: number
}

interface ForTab extends ForWindow {
  id?: string
}

export interface MessageNotice {
  id: string | number
  title: string
  description?: string
  publishDate?: string
  infoSource?: string
  [member: string]: unknown
}

/** A key press that the keyboard wizard shall answer. */
export interface KeyboardWizardEvent {
  eventKeyboard: {
    keyCode: number
    altKey: boolean
    metaKey: boolean
    ctrlKey: boolean
    shiftKey: boolean
    key: string
    /** When it was pressed, in ms since 1970. From another page it may come after keys that followed it. */
    time?: number
  }
}

/** Topics of the bus that all windows and the main process share, with their data. */
export interface Topics {
  /** The row of a plain list that the user chose. */
  change: Record<string, unknown>
  open: { id: string; params?: Record<string, string>; options?: unknown }
  reCreateApplication: Record<string, never>
  /** A window other than the main one is asked to close: its page decides. */
  onWindowClose: number
  networkChanged: unknown

  'vyr/main/tab/create': AddTabOptions
  'vyr/main/tab/closeActive': ForWindow & Record<string, unknown>
  'vyr/main/tab/closeById': ForTab & Record<string, unknown>
  'vyr/main/tab/switchById': ForTab
  'vyr/main/tab/forceRefresh': ForTab
  'vyr/main/tab/edit/start': ForTab & { tabId?: string } & Record<string, unknown>
  'vyr/main/tab/edit/stop': ForWindow & Record<string, unknown>
  'vyr/main/tab/name/update': unknown
  /** The level of the font that the user has chosen. */
  'vyr/main/tab/fontsize/change': number
  'vyr/main/window/close': ForWindow & Record<string, unknown>
  'vyr/main/showWindow': {
    tag: string
    url: string
    title?: string
    width?: number
    height?: number
  }
  'vyr/menu/refresh': ForWindow
  'vyr/tour/reset': { from?: string }
  'tour/stop': undefined
  'tour/complete': undefined
  'new-window/main': MenuNode & Record<string, unknown>
  newTab: ForWindow & { target: string; params: string }
  'openPage/tab/add': OpenPageOptions
  'page-with-tabs/add': Partial<OpenPageOptions> & { url: string }
  /** Somebody opens a page in the detached-tab window, and that has come to the front with it. */
  'newWindow/asked': { url: string }
  'newWindow/raised': { url: string }
  /** For the tabbed page whose group's name follows. */
  [forGroup: `page-with-tabs/add${string}`]: { url: string; title?: string }
  webviewOpenPage: { functionCode: string; param?: unknown; title?: string }
  ChangeSkin: { target: string; windowId: number }
  'wizard/keybord': JsonText<KeyboardWizardEvent>

  /** What the user has changed in the settings' own window. */
  'setting/changed': { records?: object; shortcuts?: Shortcuts }
  excelSubscribe: { ProdCode: string; MarketCode: string }[]

  /** The answer of the window for files: none when it was cancelled. */
  'files/chosen': { windowId: number; paths: string[] }
  'download/job/add': DownloadRequest
  'download/jobs/add': DownloadRequest[]
  /** The name of a file that a page saved, and that did not reach the folder of downloads. */
  'download/failed': string
  /** Why what users choose cannot be written to the disk; empty once it can be again. */
  'storage/refused': string

  homePageOperateSubscribe: IndividualStock[]
  homePageMarketQuoteSubscribe: string[]
  openIndividualManager: Record<string, never>

  'page/im/open': Partial<OpenPageOptions> & { url: string }
  'page/im/share': { functionCode: string; title: string; param: unknown[] }
  'page/im/notify': { result: 'success'; dest: 'clipboard'; data: string } | { result: 'cancel' }
  'im/openShare': JsonText<{ functionCode: string; param: unknown }>
  'im/pushMessageStatus': boolean
  'im/openScreenshoter': undefined
  'im/hideImWindow': undefined
  'im/copy': { type: string; data: string }
  'page/feedback/open': { url: string; code?: string; functionId?: number | string }

  'page/messageNotify/open': {
    info: MessageNotice[]
    title: string
    type: 'messageNotify'
    webServerObject: { newsLink: string }
    isEject: unknown
  }
  'setShowMessageNotify/showMessageNotify': boolean
  'messageNotify/pushMessageStatus': boolean
  'messageNotify/isEject': string
  'operation/isEject': boolean
}

/** Topics whose request is answered on the topic followed by "-" and the request's `uuid`. */
export interface RequestTopics {
  getAllTabsMeta: { request: { uuid: string; windowId?: number }; answer: TabMeta[] }
  GetActiveTabTitle: {
    request: NativeActionRequest
    answer: { id: string } & Record<string, unknown>
  }
  loginJson: { request: NativeActionRequest; answer: string }
  userinfoV2: { request: NativeActionRequest; answer: string }
  /** Answers 5 when the watch-list group was added, 2 when not. */
  newSector: { request: NativeActionRequest; answer: number }
}

type AnswerTopic<T extends keyof RequestTopics> = `${T}-${string}`

export type TopicName = keyof Topics | keyof RequestTopics | AnswerTopic<keyof RequestTopics>

/** The data that goes with a topic. */
export type DataOf<T extends TopicName> = T extends keyof Topics
  ? Topics[T]
  : T extends keyof RequestTopics
    ? RequestTopics[T]['request']
    : {
        [R in keyof RequestTopics]: T extends AnswerTopic<R> ? RequestTopics[R]['answer'] : never
      }[keyof RequestTopics]

/** A recorded quote; under the cursor with its index in the day. */
export type PlaybackSnapshot = SnapshotRecord & { index?: number }

export type PlaybackEvent = { market_date: string } & (
  { type: 'snapshot'; data: PlaybackSnapshot } | { type: 'data'; data: PlaybackSnapshot[] }
)

/** Topics that never leave their page (`zuf.channel`). */
export interface ChannelTopics {
  /** A day that is played again: its next quote, or all of it so far. */
  playBackEvent: PlaybackEvent
  /** The played quote under the chart's cursor, and just before that the quote before. */
  playBackHistorySnapshot: PlaybackEvent
  playBackPrevHistorySnapshot: PlaybackEvent
  /** The markets whose trading day begins anew. */
  'quote/marketReset': string[]
  /** Opens the list of a security's sectors, or has an open one follow the selection. */
  'quote/relatedPlate': { code?: StockCodeKey; eventName: 'open' | 'change' }
  /** The quote list that the tab used last. */
  'quotes/setMarketData': string | number | undefined
  'quote/tableTabChange': unknown
  'quote/tableSort': unknown
  'vyr/main/tab/delete': { codes: string[]; vm: unknown; index: number; id: string; flag?: boolean }
  'rightmenu/outsideframe': unknown
  'TrendTick/zoomTick': 'UPARROW' | 'DOWNARROW'
  'trend/changeDayCountChartByKeyboard': number
  'quoteChart/altNumber': number
  'kline/statisticsCurrentRenderData': undefined
  openWarning: WarningRequest
  /** All active price alerts, whenever they have been loaded or changed. */
  subscribe_custom_warning: Warning[]
  /** Price alerts have struck. */
  warning_result_update: undefined
  /** Every key press, once a handler asked for all. */
  'shortcuts:all': KeyboardEvent
  [shortcut: `shortcuts:${string}`]: KeyboardEvent | undefined
}
