// Runs in every page of the application before the page's own code.
import type { Zuf } from '@/contract/zuf'
import { CHANNEL, type StartData } from '../runtime/bridge/protocol'
import { offerApplets } from './applets'
import { installZuf } from './install'
import { takeOverNewWindows } from './links'

declare const __ZUF_START_DATA__: StartData

type Send = (text: string) => void

function start(id: number, send: Send) {
  const { services, platform, version } = __ZUF_START_DATA__
  const zuf = installZuf(id, services, send)
  Object.assign(window, { desktopEnv: { isDesktop: true, platform, version } })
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
