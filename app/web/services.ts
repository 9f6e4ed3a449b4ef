/*
 * Gathers the services that a page in the browser may call into one table and attaches each under
 * its key. Some are taken from the plugins and the runtime, some from modules beside this one, and
 * the rest are stubs written in place. `window.ts` calls `attachServices` before it describes the
 * services to the page.
 */
import type { Services } from '@/contract/services'
import { client } from '../plugins/client'
import { favorite } from '../plugins/favorite'
import { pluginFin } from '../plugins/fin'
import { im } from '../plugins/im'
import { individual } from '../plugins/individual'
import { pinyin } from '../plugins/pinyin'
import { platform as tabs } from '../plugins/platform'
import { quote } from '../plugins/quote'
import { attach } from '../runtime/core'
import { logger } from '../runtime/logger'
import { net } from '../runtime/net'
import { os } from '../runtime/os'
import { platform } from '../runtime/platform'
import { sa } from '../runtime/sa'
import { session } from '../runtime/session'
import { storage } from '../runtime/storage'
import { updater } from '../runtime/updater'
import { fs } from './files'
import { webview } from './frames'
import { user } from './signIn'
import { tool } from './tool'
import { unavailable } from './unavailable'

/**
 * A stub made of these two resolves, so its caller carries on; one made by `unavailable` rejects
 * with an error that names the call.
 */
const no = async () => false
const nothing = async () => undefined

/**
 * Where `platform` and `tabs` share a member, the one from `tabs` wins, since it is spread last.
 */
const services: Services = {
  user,
  pluginFin,
  pinyin,
  individual,
  quote,
  favorite,
  im,
  client,
  platform: { ...platform, ...tabs },
  session,
  sa,
  updater,
  storage,
  net,
  os,
  logger,
  fs,
  webview,
  tool,
  // A page hears no key while another program has the focus.
  shortcuts: {
    register: no,
    registerAll: no,
    isRegistered: no,
    unregister: nothing,
    unregisterAll: nothing,
  },
  base: { getBasePath: async () => location.origin },
  application: { setAppName: nothing, setAboutPanelOptions: nothing },
  excel: unavailable('excel', 'exportData', 'exportImage', 'exportExcel'),
  upload: unavailable('upload', 'logUpload'),
  worker: unavailable('worker', 'create'),
  applet: unavailable('applet', 'init', 'loadTemplate'),
  system: {
    pluginName: 'system',
    ...unavailable('system', 'getCpuUsage', 'getMemoryUsage', 'install', 'uninstall'),
  },
}

export function attachServices() {
  for (const name of Object.keys(services) as (keyof Services)[]) attach(name, services[name])
}
