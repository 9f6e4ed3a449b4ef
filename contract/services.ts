import type { AppletService } from './services/applet'
import type { MarketPlugin } from './services/fin'
import type { MarketData } from './services/market'
import type { NetService, PageNet } from './services/net'
import type { PagePlatform, PlatformService } from './services/platform'
import type {
  ClientPlugin,
  FavoritePlugin,
  ImPlugin,
  IndividualPlugin,
  PinyinPlugin,
  QuotePlugin,
  SpreadsheetPlugin,
  ToolPlugin,
  UploadPlugin,
} from './services/plugins'
import type {
  AnalyticsService,
  ApplicationService,
  BaseService,
  FileService,
  Logger,
  OsService,
  SessionService,
  ShortcutService,
  Storage,
  SystemService,
  UpdaterService,
  WebviewService,
  WorkerService,
} from './services/runtime'
import type { UserService } from './services/user'

/** What the runtime itself offers. */
export interface RuntimeServices {
  worker: WorkerService
  fs: FileService
  net: NetService
  storage: Storage
  base: BaseService
  applet: AppletService
  platform: PlatformService
  webview: WebviewService
  shortcuts: ShortcutService
  session: SessionService
  os: OsService
  logger: Logger
  updater: UpdaterService
  system: SystemService
  application: ApplicationService
  sa: AnalyticsService
}

/** What the application adds; `platform` is laid over the runtime's. */
export interface PluginServices {
  user: UserService
  upload: UploadPlugin
  pluginFin: MarketPlugin
  excel: SpreadsheetPlugin
  pinyin: PinyinPlugin
  tool: ToolPlugin
  individual: IndividualPlugin
  quote: QuotePlugin
  favorite: FavoritePlugin
  im: ImPlugin
  client: ClientPlugin
}

/** Every service of the main process, by the name under which pages find it in `zuf.api`. */
export interface Services extends RuntimeServices, PluginServices {}

/** The services as a page sees them: a few members are made in the page itself. */
export type PageServices = Omit<Services, 'platform' | 'net' | 'excel'> & {
  platform: PlatformService & PagePlatform
  net: NetService & PageNet
  excel: SpreadsheetPlugin & {
    /** Only in a browser: the bytes of the file that was chosen in an input. */
    importExcel?(choice: Event): Promise<Uint8Array>
  }
  bridge: PageRelay
  /** Made by the page that installs the market data; it stands over `pluginFin`. */
  fin: MarketData
}

/** One page offers an object of its own window, every other page may call it. */
export interface PageRelay {
  /** True when this page now hosts the dotted name. */
  registerZufApis(namespace: string): boolean
  unregisterZufApis(namespace: string): boolean
  /** Puts a calling stand-in at a dotted path of `zuf`. */
  installZufProxy(path: string): void
}
