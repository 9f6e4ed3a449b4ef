/*
 * Builds a table of actions that a page can run by name, each calling members of the platform that
 * may be absent. Most go through two helpers: attempt gives undefined for an absent member, so
 * that ?? can move on to the next way, and call turns the absence into a rejected promise. Both
 * log the call before it is made, and ids come from the field at the moment of the run.
 */
import type { PageServices } from '@/contract/services'

/** What a page finds in the window around it. An older terminal may lack any of it. */
export type Platform = Partial<PageServices['platform']>

export interface Demo {
  platform: Platform
  windowId: number
  /** The text of the field for a tab's id. */
  tabId(): string
  focusTabId(): void
  log(message: string, detail?: unknown): void
}

/** What a page may put on its own window. */
const page = window as { closeWindow?(): void; beforeTabClose?(): void }

const NAME = 'zuf-same-origin-demo'
/**
 * Only an http or https origin is put in front; under another scheme, such as file, the address
 * stays relative to the page.
 */
const ownAddress = /^https?:/.test(location.origin) ? `${location.origin}/${NAME}` : `./${NAME}`

/** Until the home tab is the one in view. */
const SWITCHING_TIME = 120

/**
 * Ties the values to the member that is named, even though that member is optional.
 */
type Arguments<Name extends keyof Platform> = Parameters<NonNullable<Platform[Name]>>

export interface Action {
  caption: string
  /**
   * Gives a promise that may reject, or nothing at all, as closeNamed does with an empty field.
   */
  run(): unknown
}

/** One action for everything that an embedded page may ask of the terminal, each with what to try in its place. */
export function createActions({ platform, windowId, tabId, focusTabId, log }: Demo) {
  /** Nothing when the platform has no such member. */
  function attempt<Name extends keyof Platform>(name: Name, ...values: Arguments<Name>) {
    const member = platform[name]
    if (!member) return
    log(`调用 ${name}`, values.length ? values : undefined)
    // Reflect.apply keeps the platform as this, which a member taken out of its object would lose.
    // The promise around the result means that a member answering undefined still counts as
    // present: ?? moves on only when a member is absent, not when its call fails.
    return Promise.resolve<unknown>(Reflect.apply(member, platform, values))
  }

  const call: typeof attempt = (name, ...values) =>
    attempt(name, ...values) ?? Promise.reject(new Error(`平台没有 ${name}`))

  // The answer arrives through the callback in the last argument; the promise of the call itself
  // serves only to pass on a failure.
  const ask = (topic: string) =>
    new Promise((answer, fail) => call('nativeActions', topic, '', '', answer)!.catch(fail))

  // The target origin is the page's own, so a parent from another origin does not receive the
  // message.
  function tellParent(message: { type: string; payload?: object }) {
    log('向父窗口发送消息', message)
    parent.postMessage(message, location.origin)
  }

  const listTabs = async () =>
    log('标签列表', await (attempt('getAllTabsMeta') ?? ask('getAllTabsMeta')))

  // An empty field is passed as undefined, not as an empty id.
  const forceRefresh = () => call('forceRefreshTabById', tabId() || undefined)

  const refreshHome = () => attempt('forceRefreshHomeTab') ?? forceRefresh()

  function showWindow() {
    const [url, title] = [`${ownAddress}?scene-menu`, '编辑场景菜单']
    return (
      attempt('showWindow', 'scene-menu', url, title, 896, 540) ?? call('openPage', { url, title })
    )
  }

  async function setParam() {
    const key = 'zuf-demo-key'
    // Awaited, so that the value is stored before it is read back. The time in it tells this run's
    // value from that of an earlier one.
    await call('setParam', { key, value: `demo-${Date.now()}` })
    log('getParam 返回', await call('getParam', key))
  }

  function closeWindow() {
    // A closeWindow on the page's own window goes before everything the platform offers; the
    // message to the parent is left for a platform with neither closeWindow nor closeTab.
    if (page.closeWindow) {
      log('调用 window.closeWindow')
      return page.closeWindow()
    }
    return (
      attempt('closeWindow', { reason: 'demo-direct' }) ??
      attempt('closeTab') ??
      tellParent({ type: 'zuf-demo-close-request', payload: { reason: 'demo-fallback' } })
    )
  }

  async function closeActiveById() {
    await listTabs()
    const active = await (attempt('getActiveTab') ?? ask('GetActiveTabTitle'))
    // The id is taken from whichever of three fields is filled, and an empty text counts as not
    // filled. The tabId here hides the function of that name, so the field on the page plays no
    // part.
    const { id, tabId, tab } = (active ?? {}) as Record<string, string | undefined>
    await call('closeTabById', id || tabId || tab || '')
  }

  function closeNamed() {
    if (tabId()) return call('closeTabById', { id: tabId(), reason: 'demo-close-by-id-input' })
    // An empty field closes nothing: the user is asked for an id and the field gets the focus.
    log('请输入要关闭的标签ID。')
    focusTabId()
  }

  async function goHomeAndRefresh() {
    // Called without an id to go to the home tab, where 'switch-by-id' passes the one from the
    // field.
    await call('switchTabById')
    await new Promise((resolve) => setTimeout(resolve, SWITCHING_TIME))
    await refreshHome()
  }

  async function startEditing() {
    await call('startEditing')
    // Set only once startEditing has succeeded; if it is rejected, the page keeps no such
    // function.
    page.beforeTabClose = () => log('主窗口调用了 beforeTabClose')
  }

  async function stopEditing() {
    await call('stopEditing')
    // Deleted rather than emptied, so that a check for the function finds none.
    delete page.beforeTabClose
  }

  const simulateX = () =>
    attempt('publish', 'vyr/main/tab/closeActive', { windowId }) ??
    attempt('closeTab', { reason: 'simulate-x' }) ??
    tellParent({ type: 'zuf-demo-simulate-x' })

  const local = { title: '同源功能副本', url: `${ownAddress}?from=openPage` }
  const outside = { title: 'Example', url: 'https://example.com/', external: true }

  return {
    'list-tabs': { caption: '列出所有标签', run: listTabs },
    'open-local': { caption: '打开同源页面', run: () => call('openPage', local) },
    'open-external': { caption: '打开外部网站', run: () => call('openPage', outside) },
    'open-scene-menu': { caption: '编辑场景菜单', run: showWindow },
    'set-param': { caption: '写入并读取参数', run: setParam },
    'force-refresh-home': { caption: '刷新首页', run: refreshHome },
    'goto-home-refresh': { caption: '回到首页并刷新', run: goHomeAndRefresh },
    'force-refresh-menu': { caption: '刷新菜单', run: () => call('refreshMenu') },
    'reset-tour': {
      caption: '重置新手引导',
      run: () => call('publish', 'vyr/tour/reset', { from: NAME }),
    },
    'tab-start-editing': { caption: '开始编辑', run: startEditing },
    'tab-stop-editing': { caption: '结束编辑', run: stopEditing },
    'close-tab': {
      caption: '关闭当前标签',
      run: () => call('closeTab', { reason: 'demo-close-action' }),
    },
    'close-by-id': { caption: '按ID关闭当前标签', run: closeActiveById },
    'simulate-x': { caption: '模拟点击标签的×', run: simulateX },
    'close-window': { caption: '关闭弹窗', run: closeWindow },
    'switch-by-id': { caption: '切换', run: () => call('switchTabById', tabId()) },
    'force-refresh': { caption: '刷新', run: forceRefresh },
    'close-by-id-input': { caption: '关闭', run: closeNamed },
    'open-showwindow': { caption: '调用 showWindow', run: showWindow },
  } satisfies Record<string, Action>
}

/**
 * The table is checked with satisfies, which keeps its literal keys, so this is a union of exactly
 * those names; a Record annotation would widen it to string.
 */
export type ActionName = keyof ReturnType<typeof createActions>
