/*
 * Answers the calls that a mini-program makes for native services. `invoke` finds the service by
 * name in one table merged from five groups, and the service works through the `InvokeHost` it is
 * given. Page and tab services change the current page's window or the manifest's tab bar in
 * place, then hand the changed object to a callback in `options`. Clipboard, storage and network
 * calls go on to `desktop`, `zuf` and the host's sockets.
 */
import type {
  AppletOptions,
  AppletToast,
  InvokeReply,
  MiniProgramManifest,
  PageMeta,
  TabBar,
  TabItem,
  WindowSettings,
} from '@/contract/services/applet'
import type { FetchOptions } from '@/contract/services/net'
import { zuf } from '../core'
import { desktop } from '../desktop'
import { authorize, confirm } from './dialogs'
import { failed, ok } from './messages'
import type { createSockets } from './sockets'

/** What native services see of the mini-program that calls. */
export interface InvokeHost {
  readonly options: AppletOptions
  readonly config: NonNullable<MiniProgramManifest['config']>
  readonly currentPage?: PageMeta
  /**
   * Pages opened on top of the tabs. It is empty while a tab itself is showing, which
   * `miniapp.setTabBarStyle` relies on.
   */
  readonly routerStack: readonly string[]
  readonly sockets: ReturnType<typeof createSockets>
  loadPage(page: string, tabBarClick?: boolean, query?: string): void
  navigateBack(delta?: number): void
}

/** A call that is given nothing is never answered. */
type Reply = InvokeReply | void

/** `tell` is for a call that is answered more than once. */
type Service = (
  params: never,
  host: InvokeHost,
  tell: (reply: InvokeReply) => void,
) => Reply | Promise<Reply>

/**
 * Drops whatever a callback or a promise gave, so that it does not leak into the reply.
 */
const done = (_: unknown) => ok()

/**
 * Each reply carries a copy, so a mini-program that changes its answer does not change the next
 * one.
 */
const sampleUser = {
  nickname: '示例用户',
  photoURL: '',
  gender: 0,
  country: '中国',
  province: '上海',
  city: '上海',
  language: 'zh_CN',
  extraInfo: '',
}

/**
 * The lookup is exact: "#ffffff" becomes "white", while "#FFFFFF" is not found and is passed on as
 * it is.
 */
const textStyles = new Map([
  ['#000000', 'black'],
  ['#ffffff', 'white'],
])

/**
 * Without a current page there is nothing to change, and the call still succeeds. Otherwise the
 * page's own window object is altered, so the change lasts for as long as the page is held.
 */
function changeWindow({ currentPage, options }: InvokeHost, change: WindowSettings) {
  if (!currentPage) return ok()
  Object.assign(currentPage.window, change)
  return done(options.updateCuccentPage?.(currentPage))
}

/**
 * Called without `change` when the caller has already altered an item of the list: the callback
 * then gets the same tab bar again and can redraw it. A manifest without a tab bar passes
 * undefined.
 */
function changeTabBar({ config: { tabBar }, options }: InvokeHost, change?: TabBar) {
  return done(options.tabBar?.(tabBar && Object.assign(tabBar, change)))
}

const tabsOf = ({ config }: InvokeHost) => config.tabBar?.list ?? []

/**
 * A mini-program whose window settings do not enable pull-down gets no answer, neither a success
 * nor a failure.
 */
const pullDown =
  (callback: 'startPullDownRefresh' | 'stopPullDownRefresh'): Service =>
  (_, { config, options }) =>
    config.window?.enablePullDownRefresh ? done(options[callback]?.()) : undefined

const navigation: Record<string, Service> = {
  'miniapp.openPage'({ params }: { params: { startPage: string } }, host) {
    // Drops everything up to the "#" and splits the rest at the first "?": "app#pages/detail?id=7"
    // gives the path "pages/detail" and the query "id=7". Each part may be empty and the dot also
    // takes line breaks, so the pattern matches any string and the result is never null.
    const [, path = '', query] = /^(?:[^#]*#)?([^?]*)\??(.*)$/s.exec(params.startPage)!
    host.loadPage(path, false, query)
  },
  'miniapp.back': ({ number }: { number?: number }, host) => host.navigateBack(number),
  'miniapp.switchTab'({ url }: { url: string }, host) {
    // The tab is looked up before the stack is emptied, so an unknown address fails and leaves the
    // user on the page where they were.
    const item = tabsOf(host).find(({ pagePath }) => pagePath === url)
    if (!item) return failed('switchTab failed')
    host.navigateBack(host.routerStack.length)
    return done(host.options.switchTab?.(item, tabsOf(host).indexOf(item)))
  },
}

const bars: Record<string, Service> = {
  'miniapp.setNavigationBarTitle': ({ title }: { title: string }, host) =>
    changeWindow(host, { navigationBarTitleText: title }),
  'miniapp.setNavigationBarColor'({ frontColor, backgroundColor }: Record<string, string>, host) {
    // Both colours are needed. With one missing, nothing changes and the call stays unanswered.
    if (!frontColor || !backgroundColor) return
    return changeWindow(host, {
      navigationBarBackgroundColor: backgroundColor,
      navigationBarTextStyle: textStyles.get(frontColor) ?? frontColor,
    })
  },
  'miniapp.setTabBarStyle'({ backgroundColor, selectedColor, color }: TabBar, host) {
    // The style is taken only while no page lies over the tabs; otherwise the call is neither
    // carried out nor answered.
    if (!host.routerStack.length)
      return changeTabBar(host, { backgroundColor, selectedColor, color })
  },
  'miniapp.setTabBarItem'(change: TabItem & { index: number }, host) {
    // `Number` also accepts an index sent as text. With two tabs, 2, -1 or a word finds no item,
    // and the call fails.
    const item = tabsOf(host)[Number(change.index)]
    if (!item) return failed('setTabBarItem failed')
    item.text = change.text
    // A missing or blank icon keeps the old one: " " leaves "a.png" in place. The text, by
    // contrast, is replaced in every case.
    for (const icon of ['iconPath', 'selectedIconPath'] as const)
      if (change[icon]?.trim()) item[icon] = change[icon]
    return changeTabBar(host)
  },
  'miniapp.setTabBarBadge': (badge: { index: number; type: number; value: string }, host) =>
    tabsOf(host)[Number(badge.index)]
      ? done(host.options.tabBarBadge?.(badge.index, badge.type, badge.value))
      : failed('setTabBarBadge failed'),
  'miniapp.showTabBar': ({ show }: { show: boolean }, host) => changeTabBar(host, { hide: !show }),
  'miniapp.startPullDownRefresh': pullDown('startPullDownRefresh'),
  'miniapp.stopPullDownRefresh': pullDown('stopPullDownRefresh'),
}

const user: Record<string, Service> = {
  'miniapp.showToast': (toast: AppletToast, { options }) => done(options.toast?.(toast)),
  'miniapp.hideToast': (_, { options }) => done(options.toast?.(null)),
  'miniapp.showModal': (dialog: object, { options }) => confirm(options.modal, dialog),
  'system.openURL': (call: { url: string }, { options }) =>
    confirm(options.makePhoneCall, { ...call, content: `拨打${call.url}?【仅为模拟】` }),
  'miniapp.authorize': async (request: { scope: string }, { options }) =>
    ok({ status: await authorize(options.authorize, request) }),
  'miniapp.getUserInfo': () => ok({ userinfo: { ...sampleUser } }),
}

type Stored = { key: string; value: string }

/**
 * Deleting writes an empty string under the key instead of removing the entry.
 */
const data: Record<string, Service> = {
  'native.getClipBoardContent': async () =>
    ok({ result: await (await desktop()).readClipboardText(), type: 'text' }),
  'native.setClipBoardContent': async ({ value }: Stored) =>
    done(await (await desktop()).writeClipboardText(value)),
  'native.readData': async ({ key }: Stored) => ok({ result: await zuf.storage.get(key) }),
  'native.writeData': ({ key, value }: Stored) => zuf.storage.set(key, value).then(done),
  'native.deleteData': ({ key }: Stored) => zuf.storage.set(key, '').then(done),
}

type Sent = { connectionId: string; message: string }

const network: Record<string, Service> = {
  '__miniapp.getServerList': () => ok(['*']),
  'native.getNetworkStatus': () => ok({ result: 'WIFI' }),
  // Only the fields that are picked out here reach the request, while `options.request` is shown
  // all the parameters together with the result. It hears of successful requests only.
  async 'stream.fetch'(params: FetchOptions & { url: string }, { options }) {
    const { url, method, headers, body, type } = params
    try {
      const callBackData = await zuf.net.fetch(url, { method, headers, body, type })
      options.request?.({ ...params, callBackData })
      return ok({ ok: true, data: callBackData, headers: {} })
    } catch (error) {
      // The rejection becomes a failed reply, so the mini-program gets an answer and `invoke` does
      // not reject.
      return failed({ data: error })
    }
  },
  'websocket.open': ({ server }: { server: string }, { sockets }, tell) =>
    sockets.open(server, tell),
  'websocket.send': ({ connectionId, message }: Sent, { sockets }) =>
    sockets.send(connectionId, message).then(done),
  'websocket.close': ({ connectionId }: Sent, { sockets }) => done(sockets.close(connectionId)),
}

/**
 * A map finds only the names put into it, whereas a plain object would also find inherited ones
 * such as "toString". If two groups held the same name, the later group would win.
 */
const services = new Map(Object.entries({ ...navigation, ...bars, ...user, ...data, ...network }))

/** Answers a mini-program's call for a native service; nothing for a name that is not known here. */
export const invoke = async (
  { name, params }: { name: string; params: unknown },
  host: InvokeHost,
  tell: (reply: InvokeReply) => void,
) => services.get(name)?.((params ?? {}) as never, host, tell)
