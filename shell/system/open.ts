import { dirname } from 'node:path'
import { pathToFileURL } from 'node:url'
import { start } from './run'

type Opener = [program: string, ...args: string[]]

/** Both take a path or an address as one argument and start the program that the user prefers for it. */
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

export function showItemInFolder(path: string) {
  const reveal: Partial<Record<NodeJS.Platform, () => Promise<void>>> = {
    darwin: () => start('open', ['-R', path]),
    win32: () => start('explorer.exe', [`/select,${path}`]),
  }
  const show = reveal[process.platform] ?? (() => openPath(dirname(path)))
  show().catch(() => undefined)
}
