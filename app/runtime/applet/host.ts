import type {
  AppletOptions,
  InvokeReply,
  MiniProgramManifest,
  PageMeta,
  PostPatch,
} from '@/contract/services/applet'
import { lendFolder } from '@/shell/requests/lent'
import { zuf } from '../core'
import { invoke, type InvokeHost } from './applet-invoke'
import { bootstrap, type Thread } from './bootstrap'
import { failed, type FromThread } from './messages'
import { createSockets } from './sockets'

interface OpenPage {
  pageMeta: PageMeta
  /** Absent while its view is still loading. */
  postPatch?: PostPatch
}

/** One running mini-program: which of its pages are open, and the traffic between them and its script. */
export class Applet implements InvokeHost {
  appletConfig: MiniProgramManifest = {}
  /** The pages on top of the tabs, oldest first. */
  routerStack: string[] = []
  /** Connections outlast a reload. */
  readonly sockets = createSockets()
  /** A page that was closed stays as null. */
  private readonly pages = new Map<string, OpenPage | null>()
  private currentTab = ''
  private jscore?: Thread

  constructor(readonly options: AppletOptions) {}

  get config() {
    return this.appletConfig.config ?? {}
  }

  get currentPage() {
    return this.pages.get(this.routerStack.at(-1) ?? this.currentTab)?.pageMeta
  }

  async reload() {
    const { options } = this
    this.stop()
    const thread = (this.jscore = bootstrap(options.path))
    const manifest = await zuf.fs.readFileAsJSON(`${options.path}/manifest.json`)
    if (thread !== this.jscore) return
    this.appletConfig = manifest ?? {}

    const { tabBar, pages = {} } = this.config
    const tabs = tabBar?.list ?? []
    options.tabBar?.(tabBar)
    if (tabs.length) options.initBadgeList?.(tabs.length)
    this.loadPage(tabs[0]?.pagePath ?? Object.keys(pages)[0] ?? '/', tabs.length > 0)
    // What the script has asked for at its start has waited until there is a manifest and a page.
    thread.onMessage((message) => this.receive(message, thread))
  }

  close() {
    this.stop()
    this.sockets.closeAll()
  }

  loadPage(id: string, tabBarClick = false, query?: string) {
    const event = { path: query ? `${id}?${query}` : id, pageId: id }
    if (tabBarClick) this.currentTab = id
    else this.routerStack.push(id)

    const open = this.pages.get(id)
    if (open?.postPatch && tabBarClick) this.trigger('onTabBarClick', event)
    if (open) return

    const window = { ...this.config.window, ...this.config.pages?.[id] }
    const page: OpenPage = { pageMeta: { id, tabBar: tabBarClick, window } }
    this.pages.set(id, page)
    this.options.openPage(page.pageMeta, (postPatch) => {
      // Closed, or left behind by a reload, before its view was ready.
      if (this.pages.get(id) !== page) return
      const stylesheet = `${lendFolder(this.options.path)}/app.miniapp.css`
      postPatch(`addCssNative(${JSON.stringify(stylesheet)})`)
      const isBack = !!page.postPatch
      page.postPatch = postPatch
      if (isBack) this.trigger('repaint', event)
      else this.trigger(tabBarClick && this.pages.size > 1 ? 'onTabBarClick' : 'navigate', event)
    })
  }

  navigateBack(delta?: number) {
    for (let left = delta || 1; left > 0 && this.routerStack.length; left--) {
      const id = this.routerStack.pop()!
      const page = this.pages.get(id)
      // All entries of one path share a view, and that of a tab stays.
      if (!page || page.pageMeta.tabBar || this.routerStack.includes(id)) continue
      this.pages.set(id, null)
      this.options.closePage?.()
      if (page.postPatch) this.trigger('navigateBack', {})
    }
  }

  execute(command: string) {
    this.jscore?.postMessage({ type: 'eval', message: command })
  }

  executeWsCallBack(callbackId: number, data: InvokeReply) {
    this.jscore?.postMessage({ type: 'callback', message: { callbackId, data } })
  }

  private stop() {
    this.pages.clear()
    this.routerStack = []
    this.jscore?.terminate()
    this.jscore = undefined
  }

  private trigger(event: string, record: object) {
    this.execute(`__thread__.triggerEvent("${event}", ${JSON.stringify(record)})`)
  }

  private receive(message: FromThread, thread: Thread) {
    if (message.type === 'log') return this.options.recorder?.(message.data)
    if (message.type === 'patch')
      return this.pages.get(message.data.pageId)?.postPatch?.(message.data.code)

    // After a reload the same number belongs to another call.
    const answer = (reply?: InvokeReply | void) => {
      if (reply && thread === this.jscore) this.executeWsCallBack(message.callbackId, reply)
    }
    invoke(message.data, this, answer).then(answer, (error: unknown) => {
      thread.reportError(error)
      answer(failed({ data: error }))
    })
  }
}
