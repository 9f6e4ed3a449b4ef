// Runs in every page of the application before the page's own code.
import type { PageServices } from '@/contract/services'
import type { Zuf } from '@/contract/zuf'
import { CHANNEL, type StartData } from '../runtime/bridge/protocol'
import { offerApplets } from './applets'
import { channel } from './channel'
import { connect, offer } from './connection'
import { listenToKeys, shortcuts } from './keys'
import { takeOverNewWindows } from './links'
import { addPageMembers } from './pageMembers'
import { createRelay } from './relay'
import { buildMembers } from './services'

declare const __ZUF_START_DATA__: StartData

type Send = (text: string) => void

function start(id: number, send: Send) {
  const { services, platform, version } = __ZUF_START_DATA__
  const connection = connect(send)
  const api = buildMembers({} as PageServices, services, '', connection)
  const zuf: Zuf = {
    ...(api.client as object),
    id,
    getMainWindowID: () => connection.call('page.getMainWindowID', []) as Promise<number>,
    api,
    channel,
    shortcuts,
    client: api.client?.client,
  }
  Object.assign(window, { zuf, desktopEnv: { isDesktop: true, platform, version } })

  addPageMembers(zuf, connection)
  const relay = createRelay(zuf, connection)
  api.bridge = relay.bridge
  offer(relay.calls)
  listenToKeys()
  offerApplets()
  takeOverNewWindows((url) => void openAsTab(zuf, url))
}

async function openAsTab({ api: { platform } }: Zuf, url: string) {
  const page = { url, isThird: true, title: '新标签页' }
  console.info('A page asks for a new window', url)
  try {
    await platform.openPage(page)
  } catch (error) {
    console.warn('openPage failed, asking the main window for a tab', error)
    void platform.publish('vyr/main/tab/create', page)
  }
}

// A window that has not been sent anywhere yet has no channel.
const name = Object.getOwnPropertyNames(window).find((found) => found.startsWith(CHANNEL))
if (name) start(Number(name.slice(CHANNEL.length)), window[name as never] as unknown as Send)
