import { createServer, type AddressInfo } from 'node:net'
import type { Server as ChainServer } from 'proxy-chain'
import { isLoopback } from '@/contract/hosts'
import type { ProxySettings } from './types'

function upstreamAddress({ server, username, password }: ProxySettings) {
  if (!server) return
  const address = new URL(server)
  if (username) address.username = encodeURIComponent(username)
  if (password) address.password = encodeURIComponent(password)
  return address.href.replace(/\/$/, '')
}

export interface ProxyGate {
  address: string
  setUpstream(settings: ProxySettings): Promise<void>
  close(): void
}

/**
 * A loopback proxy that requests to other machines go through, so that the way out can change while
 * the application runs. Its port is open at once; the code behind it loads with the first request.
 */
export async function openProxyGate(): Promise<ProxyGate> {
  let upstream: string | undefined
  let loading: Promise<ChainServer> | undefined

  const load = async () => {
    const { Server } = await import('proxy-chain')
    return new Server({
      prepareRequestFunction: ({ hostname }) => ({
        requestAuthentication: false,
        // Local servers are on this machine, not on the proxy's.
        upstreamProxyUrl: isLoopback(hostname) ? null : upstream,
      }),
    })
  }

  const gate = createServer((socket) => {
    socket.on('error', () => socket.destroy())
    loading ??= load()
    void loading.then((chain) => chain.server.emit('connection', socket))
  })
  await new Promise<void>((resolve) => gate.listen(0, '127.0.0.1', resolve))
  // An idle gate keeps no process alive.
  gate.unref()

  return {
    address: `http://127.0.0.1:${(gate.address() as AddressInfo).port}`,
    async setUpstream(settings) {
      const next = upstreamAddress(settings)
      if (next === upstream) return
      upstream = next
      // Connections that stay open would go on using the old way.
      ;(await loading)?.closeConnections()
    },
    close() {
      gate.close()
      void loading?.then((chain) => chain.closeConnections())
    },
  }
}
