import type { StockCodeKey } from '@/contract/security'
import type { ChannelTopics, Topics } from '@/contract/topics'
import type { Channel } from '@/contract/zuf'

/** A number of the data vendor; the local tree of sectors has texts. */
export type SectorId = number | string

/** The id of a sector as the widgets compare it: the top is 0. */
export const sectorIdOf = (id: unknown): SectorId =>
  id && typeof id === 'string' ? id : Number(id)

/** A sector as the market data service answers it. */
export interface Sector {
  sectornum: SectorId
  parentsectornum: SectorId
  prod_name: string
  [field: string]: unknown
}

/** What is reported when the user switches between the main window's views. */
export interface MenuUsage {
  eventName: string
  operation_type: string
  menu_name: string
  menu_id: number
  menu_third_cate: string
  menu_open_time: string
}

/** What the widgets need of the page that they stand on. The page hands all of it over once, at start. */
export interface WidgetHost {
  /** The operating system's name; "darwin" selects the macOS layouts. */
  platform: () => Promise<string>
  /** Reports when this window enters or leaves full-screen mode; answers how to stop that. */
  watchFullScreen: (listener: (fullScreen: boolean) => void) => () => void
  /** Publishes a topic to every window. */
  publish: <Topic extends keyof Topics>(topic: Topic, data: Topics[Topic]) => void
  /** Topics inside this page. */
  channel: {
    publish: Channel['publish']
    subscribe: (topic: keyof ChannelTopics, handler: () => void) => () => void
  }
  /** Keeps a value in the page storage. */
  store: (key: string, value: unknown) => void
  /** The current time in a zone, as "MM/DD HH:mm:ss". */
  zoneTime: (zone: string) => string
  trackButton: (text: string) => void
  trackMenu: (usage: MenuUsage) => void
  /** Makes a tab of the main window the selected one for the rest of the page. */
  selectTab: (tab: unknown, title: unknown) => void
  customerServicePhone: string
  customerServiceMail: string

  /** Whether a security is in the default watch list. */
  isWatched: (stock: StockCodeKey) => boolean
  /** Answers how to end the subscription. */
  subscribe: (codes: string[]) => Promise<() => void>

  sectorChildren: (sector: SectorId, filter: unknown) => Promise<Sector[]>
  sectorInfo: (sector: SectorId) => Promise<Sector | undefined>
  findSectors: (text: string) => Promise<Sector[]>
}

export let host: WidgetHost

export const setWidgetHost = (own: WidgetHost) => void (host = own)
