import { dirname } from 'node:path'
import { pathToFileURL } from 'node:url'
import { run, start } from './run'

type Opener = [program: string, ...args: string[]]

/** Programs that take a path or an address as one argument and start what the user prefers for it. */
const openers: Partial<Record<NodeJS.Platform, Opener>> = {
  darwin: ['open'],
  win32: ['rundll32.exe', 'url.dll,FileProtocolHandler'],
}
const [opener, ...openerArgs]: Opener = openers[process.platform] ?? ['xdg-open']

const open = (target: string) => start(opener, [...openerArgs, target])

/** Addresses that reach the user's browser, mail or phone program; others could start anything. */
const outside = new Set(['http:', 'https:', 'mailto:', 'tel:'])

export async function openExternal(address: string) {
  const { protocol, href } = new URL(address)
  if (!outside.has(protocol)) throw new Error(`Addresses of this kind are not opened: ${protocol}`)
  await open(href)
}

export const openPath = (path: string) => open(pathToFileURL(path).href)

/** Most file managers of Linux hear this call, and mark the item. */
async function showByBus(path: string) {
  // A comma would begin another item.
  const item = pathToFileURL(path).href.replaceAll(',', '%2C')
  const { code } = await run('dbus-send', [
    '--session',
    '--print-reply',
    '--dest=org.freedesktop.FileManager1',
    '/org/freedesktop/FileManager1',
    'org.freedesktop.FileManager1.ShowItems',
    `array:string:${item}`,
    'string:',
  ])
  if (code) throw new Error('No file manager answers')
}

const revealers: Partial<Record<NodeJS.Platform, (path: string) => Promise<void>>> = {
  darwin: (path) => start('open', ['-R', path]),
  win32: (path) => start('explorer.exe', [`/select,${path}`]),
  linux: (path) => showByBus(path).catch(() => openPath(dirname(path))),
}

export const showItemInFolder = (path: string) =>
  void revealers[process.platform]?.(path).catch(() => undefined)
