import { randomUUID } from 'node:crypto'
import { localSettings } from '@/contract/settings'
import { createAccounts } from './account/accounts'
import { createGuards } from './account/guards'
import { accountRoutes } from './account/routes'
import { createServiceKey } from './account/secrets'
import { describeServers, serverListPath, userRecordPath } from './account/serverList'
import { createSessions } from './account/sessions'
import { createUsers } from './account/users'
import type { Route } from './http/routes'
import { listen } from './http/server'
import type { BackendOptions } from './options'
import { recordRoutes } from './records/routes'
import { createRecordStore } from './records/store'
import { openStorage } from './storage'

export interface Backend {
  port: number
  url: string
  /** Who may sign in, and what each account shows. */
  accounts: { loginName: string; password: string; purpose: string }[]
  close: () => Promise<void>
}

export async function startBackend(options: BackendOptions = {}): Promise<Backend> {
  const storage = openStorage(options.storage)
  const key = await createServiceKey()
  const quoteKey = randomUUID()
  const users = createUsers()
  const sessions = createSessions(storage, options.tokenLifetime ?? 7200)
  const guards = createGuards(sessions)
  const account = {
    accounts: createAccounts(users, sessions, quoteKey),
    sessions,
    guards,
    key,
    vector: localSettings.bodyVector,
    pictures: new Map<string, { picCode: string; picData: string }>(),
  }

  const routes: Route[] = [
    {
      path: serverListPath,
      answer: () => ({
        status: 200,
        code: 200,
        data: describeServers(server.port, key.rsakey, quoteKey),
      }),
    },
    ...accountRoutes(account),
    ...recordRoutes(userRecordPath, createRecordStore(storage), guards, sessions),
  ]

  const server = await listen({
    port: options.port ?? 0,
    routes,
    sockets: [],
    interfere: (_call, answer) => answer(),
  })

  return {
    port: server.port,
    url: `http://127.0.0.1:${server.port}`,
    accounts: users.map(({ mobile, password, purpose }) => ({
      loginName: mobile,
      password,
      purpose,
    })),
    async close() {
      await server.close()
      storage.close()
    },
  }
}
