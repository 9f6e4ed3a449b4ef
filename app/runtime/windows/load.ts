import type { ShellWindow } from '@/shell/types'
import type { RouteEntry } from '../configuration'
import { zuf } from '../core'

/** The size of the simulated phone that shows a mini-program. */
const PHONE = { width: 375, height: 667 }

export async function loadRouter(window: ShellWindow, { type, path }: RouteEntry) {
  if (type === 'applet') return window.setBounds(PHONE)
  if (type === 'desklet')
    return zuf.applet.loadTemplate(path, (address) => void window.load(address))
  await window.load(path)
}
