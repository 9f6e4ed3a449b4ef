/*
 * Serves pages' common needs from memory: language, theme and parameters live in this module and
 * end with the process. Topics and requests to open a page go to the bus, and changes of language
 * or theme go to the registered callbacks.
 */
import type { RuntimePlatform } from '@/contract/services/platform'
import { uuid } from '@/contract/uuid'
import { bind, trigger, unBind } from './bus'
import { createCallbacks } from './callbacks'
import { windowCalls } from './windows/calls'

const languageChanges = createCallbacks<string>()
const themeChanges = createCallbacks<string>()
const parameters = new Map<string, unknown>()
let language = ''
let theme = ''

export const platform: RuntimePlatform = {
  ...windowCalls,
  subscribe: async (topic, handler) => bind(topic, handler),
  publish: async (topic, ...data) => trigger(topic, ...data),
  unSubscribe: async (topic, slot) => unBind(topic, slot),
  uuid,

  getLanguage: async () => language || Intl.DateTimeFormat().resolvedOptions().locale,
  async setLanguage(next) {
    language = next
    // Deferred, so the setter returns before anyone hears of it. The value is read only then: two
    // settings in a row announce the later one twice.
    setImmediate(() => languageChanges.call(language))
  },
  onLanguageChange: async (callback) => languageChanges.add(callback),
  getThemeInfo: async () => theme,
  async setThemeInfo(next) {
    theme = next
    // Passes the value of this very call, so two settings in a row announce both.
    setImmediate(() => themeChanges.call(next))
  },
  onThemeChange: async (callback) => themeChanges.add(callback),

  async openPage({ url, ...rest }) {
    const options = Object.fromEntries(Object.entries(rest).filter(([name]) => name !== 'onClose'))
    // The type is looked at first, so a page of type im goes its own way even when isOpen is set.
    if (options.type === 'im') trigger('page/im/open', { url, ...options })
    else if (options.isOpen) trigger('page-with-tabs/add', { url, ...options })
    else trigger('openPage/tab/add', { url, ...options, isThird: true })
  },
  setParam: async ({ key, value }) => void parameters.set(key, value),
  getParam: async (key) => parameters.get(key),
}
