/*
 * Remembers the way out for requests as text such as "PROXY host:port" and tells the shell of each
 * change. Other modules read the remembered text and need not ask the shell.
 */
import { isLoopback } from '@/contract/hosts'
import type { ProxySetting } from '@/contract/servers'
import { desktop } from '../desktop'
import { logger } from '../logger'

const DIRECT = 'DIRECT'
let wayOut = DIRECT

export async function setProxy({ type, server, port, username, password }: ProxySetting) {
  wayOut = `${String(type).startsWith('socks') ? 'SOCKS5' : 'PROXY'} ${server}:${port}`
  const shell = await desktop()
  await shell.setProxy({ server: `${type}://${server}:${port}`, username, password })
  void logger.warn('set proxy succ')
}

export async function emptyProxy() {
  // The start need not wait for the shell to learn what it does anyway.
  if (wayOut === DIRECT) return
  // Changed before the first await, so that readers see the direct way while the shell is still
  // being told.
  wayOut = DIRECT
  const shell = await desktop()
  await shell.setProxy({})
}

export const resolveProxy = async (url: string) =>
  isLoopback(new URL(url).hostname) ? DIRECT : wayOut

export const hasHttpProxy = () => wayOut.startsWith('PROXY')
