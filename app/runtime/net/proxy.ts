import { Agent } from 'node:http'
import { Agent as SecureAgent } from 'node:https'
import type { ProxySetting } from '@/contract/servers'
import { desktop } from '../desktop'
import { logger } from '../logger'

const direct = {
  'http:': new Agent({ keepAlive: true }),
  'https:': new SecureAgent({ keepAlive: true }),
}
let throughGate: Promise<Agent> | undefined

const isLocal = (host: string) =>
  /^(localhost|.+\.localhost|127\.\d+\.\d+\.\d+|\[::1\])$/i.test(host)

/** Requests to other machines take the shell's way out, so one setting serves pages and main process. */
export async function agentFor({ protocol, hostname }: URL): Promise<Agent | undefined> {
  if (isLocal(hostname)) return direct[protocol as keyof typeof direct]
  return (throughGate ??= openGateAgent())
}

async function openGateAgent() {
  const [shell, { HttpsProxyAgent }] = await Promise.all([desktop(), import('https-proxy-agent')])
  return new HttpsProxyAgent(shell.proxyAddress())
}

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
  wayOut = DIRECT
  const shell = await desktop()
  await shell.setProxy({})
}

export const resolveProxy = async (url: string) =>
  isLocal(new URL(url).hostname) ? DIRECT : wayOut
