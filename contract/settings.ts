/** A main site hands out the server list, from which every other address comes. */
export interface SiteSettings {
  protocol: 'http' | 'https'
  host: string
  port: number
}

/** What an installation decides. A JSON file named by `DEVUZUD_SETTINGS` replaces single members. */
export interface InstallationSettings {
  /**
   * The main sites by their id; "4" is the one that every user is offered. One that is not given is served by the local
   * back end.
   */
  sites: Partial<Record<'2' | '3' | '4' | '5', SiteSettings>>
  /** The description of the test site. */
  testSiteName: string
  /** 16 ASCII characters each, shared with the account service. */
  bodyKey: string
  bodyVector: string
  /** Hosts whose pages get the application's own background; a subdomain counts as its host. */
  webDomains: string[]
  /** Scheme, host and port. Empty: the first quote server of the server list. */
  optionQuoteHost: string
  cloudQuoteHost: string
  fundDataHost: string
  /** Takes error logs when the server list names no account service. */
  logUploadAddress: string
  /** Collects usage events while none was chosen. Empty: they are dropped. */
  testAnalyticsAddress: string
  /** The page of the window route "test". */
  testPageAddress: string
  /** The main window opens the page that shows what embedded pages may call. */
  showDemoPage: boolean
  /** Program names of the spreadsheet add-in that leaving the terminal may end. */
  addInPrograms: string[]
  /** Where users find help. */
  serviceContact: { unit: string; phone: string; mail: string }
  /** What "关于" says of those who stand behind the terminal. */
  about: {
    holder: string
    filingNumber: string
    /** The addresses of the filing registry, of the own web site, and of the app that the QR code leads to. */
    registry: string
    site: string
    app: string
  }
}

/** What pages know of them, as `zuf.api.client.settings`; the other members stay in the main process. */
export type PageSettings = Pick<
  InstallationSettings,
  'webDomains' | 'serviceContact' | 'about' | 'showDemoPage' | 'fundDataHost'
>

export function pageSettingsOf(settings: InstallationSettings): PageSettings {
  const { webDomains, serviceContact, about, showDemoPage, fundDataHost } = settings
  return { webDomains, serviceContact, about, showDemoPage, fundDataHost }
}

/** The values that the local back end knows. */
export const localSettings: InstallationSettings = {
  sites: {},
  testSiteName: '测试站',
  bodyKey: 'local-body-key-1',
  bodyVector: 'local-vector-001',
  webDomains: ['127.0.0.1', 'localhost'],
  optionQuoteHost: '',
  cloudQuoteHost: '',
  fundDataHost: '',
  logUploadAddress: '',
  testAnalyticsAddress: '',
  testPageAddress: 'http://localhost:8080/#/test',
  showDemoPage: false,
  addInPrograms: [],
  serviceContact: { unit: '机构服务部', phone: '021-55550123', mail: 'service@devuzud.example' },
  about: {
    holder: 'Devuzud 版权所有',
    filingNumber: '示例金信备〔2025〕1号',
    registry: 'https://filing.example',
    site: 'https://www.devuzud.example',
    app: 'https://www.devuzud.example/app',
  },
}
