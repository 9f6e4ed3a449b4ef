import type { RuntimePlatform } from '@/contract/services/platform'
import { known } from './bridge/members'
import { bind, trigger, unBind } from './bus'
import { createCallbacks } from './callbacks'
import { desktop } from './desktop'
import { relaunch } from './process'
import { handleOf } from './windows/handle'
import { findWindow } from './windows/state'

const languageChanges = createCallbacks<string>()
const themeChanges = createCallbacks<string>()
const parameters = new Map<string, unknown>()
const [getPageGroupMap, setPageGroupMap] = known<Record<string, { id: number }>>({})
let language = ''
let theme = ''

/** One level is a fifth more or less. */
const ZOOM_STEP = 1.2

/** The window that must exist for the call to make sense. */
async function requireWindow(id: number) {
  const window = await findWindow(id)
  if (!window) throw new Error(`There is no window ${id}`)
  return window
}

function forgetGroupsOf(windowId: number) {
  const others = Object.entries(getPageGroupMap()).filter(([, { id }]) => id !== windowId)
  setPageGroupMap(Object.fromEntries(others))
}

export const platform: RuntimePlatform = {
  subscribe: async (topic, handler) => bind(topic, handler),
  publish: async (topic, ...data) => trigger(topic, ...data),
  unSubscribe: async (topic, slot) => unBind(topic, slot),
  uuid: () => crypto.randomUUID(),
  relaunch: async () => relaunch(),
  getPageGroupMap,

  getLanguage: async () => language || Intl.DateTimeFormat().resolvedOptions().locale,
  async setLanguage(next) {
    language = next
    setImmediate(() => languageChanges.call(language))
  },
  onLanguageChange: async (callback) => languageChanges.add(callback),
  getThemeInfo: async () => theme,
  async setThemeInfo(next) {
    theme = next
    setImmediate(() => themeChanges.call(next))
  },
  onThemeChange: async (callback) => themeChanges.add(callback),

  async setZoomLevel(level) {
    if (typeof level !== 'number') return
    const shell = await desktop()
    await Promise.all(shell.windows().map((window) => window.setZoomFactor(ZOOM_STEP ** level)))
  },
  async openPage({ url, ...rest }) {
    const options = Object.fromEntries(Object.entries(rest).filter(([name]) => name !== 'onClose'))
    if (options.type === 'im') trigger('page/im/open', { url, ...options })
    else if (options.isOpen) trigger('page-with-tabs/add', { url, ...options })
    else trigger('openPage/tab/add', { url, ...options, isThird: true })
  },
  async addPageGroup({ id, windowId }) {
    const window = await requireWindow(windowId)
    setPageGroupMap({ ...getPageGroupMap(), [id]: { id: windowId } })
    window.on('closed', () => forgetGroupsOf(windowId))
  },
  async closePage({ id }) {
    const group = getPageGroupMap()[id]
    if (!group) throw new Error(`There is no page group "${id}"`)
    forgetGroupsOf(group.id)
    ;(await requireWindow(group.id)).close()
  },
  async showDialog({ type = 'save', options = {} }) {
    const shell = await desktop()
    if (type === 'save') {
      const filePath = await shell.showSaveDialog(options)
      return { canceled: filePath === undefined, filePath }
    }
    if (type === 'open') {
      const filePaths = await shell.showOpenDialog(options)
      return { canceled: filePaths.length === 0, filePaths }
    }
  },

  async getWindowById(id) {
    const window = await findWindow(id)
    return window && handleOf(window)
  },
  async maxWindow(id) {
    const window = await requireWindow(id)
    if (window.isMaximized()) window.unmaximize()
    else window.maximize()
  },
  minWindow: async (id) => (await findWindow(id))?.minimize(),
  setParam: async ({ key, value }) => void parameters.set(key, value),
  getParam: async (key) => parameters.get(key),
}
