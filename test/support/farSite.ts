import { once } from 'node:events'
import { mkdirSync, mkdtempSync, writeFileSync } from 'node:fs'
import { createServer } from 'node:http'
import { connect, isIPv6, type AddressInfo, type Server } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Duplex } from 'node:stream'
import { createServer as createSecureServer } from 'node:tls'
import { startBackend } from '@/backend'
import type { BackendOptions } from '@/backend/options'
import { findEngine } from '@/shell/engine/find'
import { certificateFor } from './certificate'

export interface FarSiteOptions extends BackendOptions {
  /** Its name, or its IP address. */
  host?: string
  /** Milliseconds from a question to its answer. */
  roundTrip?: number
}

async function listen(server: Server) {
  await once(server.listen(0, '127.0.0.1'), 'listening')
  return (server.address() as AddressInfo).port
}

/** What leaves in an order arrives in that order: timers of one length do. */
function carry(from: Duplex, to: Duplex, delay: number) {
  from.on('data', (bytes: Buffer) => setTimeout(() => to.write(bytes), delay))
  from.on('close', () => setTimeout(() => to.end(), delay))
  from.on('error', () => from.destroy())
}

function carryBothWays(one: Duplex, other: Duplex, delay: number) {
  carry(one, other, delay)
  carry(other, one, delay)
}

/**
 * A back end as real servers are: somewhere else, under a name, behind TLS. A terminal that is started with the answer
 * gets there through a proxy, which alone knows the name, and stands for the line.
 */
export async function startFarSite(options: FarSiteOptions = {}) {
  const { host = 'terminal.example', roundTrip = 0, ...market } = options
  const hostInAddress = isIPv6(host) ? `[${host}]` : host
  const backend = await startBackend({ ...market, address: `https://${hostInAddress}` })

  const { key, cert, fingerprint } = certificateFor(host)
  const site = createSecureServer({ key, cert }, (caller) =>
    carryBothWays(caller, connect(backend.port, '127.0.0.1'), 0),
  )
  const port = await listen(site)

  /** How many connections there have been. */
  let connections = 0
  const line = createServer().on('connect', ({ url }, caller: Duplex) => {
    if (url !== `${hostInAddress}:443`) return caller.end('HTTP/1.1 502 Unknown host\r\n\r\n')
    connections++
    caller.on('error', () => caller.destroy())
    // A connection costs a round trip before it can carry anything.
    setTimeout(() => {
      caller.write('HTTP/1.1 200 Connected\r\n\r\n')
      carryBothWays(caller, connect(port, '127.0.0.1'), roundTrip / 2)
    }, roundTrip)
  })

  const home = mkdtempSync(join(tmpdir(), 'terminal-'))
  const authority = join(home, 'authority.pem')
  writeFileSync(authority, cert)
  const engine = join(home, 'engine.sh')
  const trust = `--ignore-certificate-errors-spki-list=${fingerprint}`
  writeFileSync(engine, `#!/bin/sh\nexec '${findEngine()}' "$@" ${trust}\n`, { mode: 0o755 })
  const proxy = { type: 'http', server: '127.0.0.1', port: await listen(line) }
  mkdirSync(join(home, 'data'))
  writeFileSync(
    join(home, 'data/storage.json'),
    JSON.stringify({ 'system.network': JSON.stringify({ proxy }) }),
  )

  return {
    home,
    backend,
    settings: { sites: { 4: { protocol: 'https', host: hostInAddress, port: 443 } } } as const,
    env: { NODE_EXTRA_CA_CERTS: authority, DEVUZUD_BROWSER: engine },
    connections: () => connections,
    async close() {
      line.close()
      site.close()
      await backend.close()
    },
  }
}
