/*
 * Builds the whole back end from its options and starts it. Storage comes first, then the market,
 * the accounts and a shared `source` from which quotes, reports and sockets are fed; routes and
 * sockets made from these go to one server. A second, late source has pushes and sockets of its
 * own beside the usual ones. Work that goes on by itself begins only once the server listens, and
 * each such piece leaves a stop function for `close`.
 */
import { randomUUID } from 'node:crypto'
import { localSettings } from '@/contract/settings'
import { once } from '@/dictionaries/once'
import { createAccounts } from './account/accounts'
import { createContacts } from './account/contacts'
import { createGuards } from './account/guards'
import { createPasswords } from './account/passwords'
import { accountRoutes } from './account/routes'
import { createServiceKey } from './account/secrets'
import { describeServers, serverListPath, socketPaths, userRecordPath } from './account/serverList'
import { createSessions } from './account/sessions'
import { createSignInLog } from './account/signInLog'
import { createNoticeSocket, createSignOutSocket } from './account/sockets'
import { createUsers } from './account/users'
import { controlRoutes } from './control/routes'
import { createTroubles } from './control/trouble'
import { fileRoutes } from './files/routes'
import { LATE } from './http/call'
import { echoRoute, echoSocket } from './http/echo'
import { guarded, lateRoutes, type Route } from './http/routes'
import { listen } from './http/server'
import { createMarket } from './market'
import { createBars } from './market/history/bars'
import { createSectors } from './market/sectors'
import { watchResets } from './market/time/resets'
import { warmUp } from './market/warmUp'
import { keepMarketTime, marketTimeOf } from './marketTime'
import { usualOptions, type BackendOptions } from './options'
import { chatRoute } from './pages/chat'
import { editorRoute } from './pages/editors'
import { pageRoutes } from './pages/routes'
import { createAlerts } from './quote/extras/alerts'
import { socketFunctions } from './quote/extras/functions'
import { serveUserIndexes } from './quote/extras/userIndexes'
import { createPushes } from './quote/pushes'
import { createRights } from './quote/rights'
import { quoteRoutes } from './quote/routes'
import { createSdkSockets, sdkSecretOf } from './quote/sdkSocket'
import { createQuoteSockets } from './quote/socket'
import { lateSource } from './quote/source'
import { giveFirstLists } from './records/firstLists'
import { recordRoutes } from './records/routes'
import { createRecordStore } from './records/store'
import { createListings } from './reports/listings'
import { createNotices } from './reports/notices'
import { openStorage } from './storage'

export interface Backend {
  port: number
  /**
   * The loopback address, even when `options.address` names another one for callers elsewhere.
   */
  url: string
  /** Who may sign in, and what each account shows. */
  accounts: { loginName: string; password: string; purpose: string }[]
  close: () => Promise<void>
}

/** `siteRoutes` share its origin: the pages of the terminal, where it is served to browsers. */
export async function startBackend(
  given: BackendOptions = {},
  siteRoutes: Route[] = [],
): Promise<Backend> {
  // A key present in `given` wins even when its value is undefined, so leave a key out to get its
  // usual value.
  const options = { ...usualOptions(), ...given }
  const storage = openStorage(options.storage)
  // A new key is made on another thread while the market is built on this one.
  const makingKey = createServiceKey(storage)
  // `options` is spread last: a `goesOnAt` among them would replace the one taken from storage.
  const market = createMarket({ goesOnAt: marketTimeOf(storage), ...options })
  const key = await makingKey
  // Made anew at each start. The accounts and the server list must get this same value, as both
  // deal with the same callers.
  const quoteKey = randomUUID()
  const users = createUsers()
  const passwords = createPasswords(storage, users)
  const sessions = createSessions(storage, options.tokenLifetime ?? 7200)
  const guards = createGuards(sessions, options.signature === 'optional')
  // The account routes and the control routes share these very objects, so what a control changes
  // here is what the account routes see.
  const account = {
    accounts: createAccounts(users, passwords, createContacts(storage, users), sessions, quoteKey),
    sessions,
    signInLog: createSignInLog(storage),
    guards,
    key,
    vector: localSettings.bodyVector,
    pictures: new Map<string, { picCode: string; picData: string }>(),
  }

  const rights = createRights(market.universe)
  // One object for all who serve quotes. `rights` is also handed to the control routes, which
  // thereby work on the same instance the quotes use.
  const source = {
    market,
    sectors: createSectors(market),
    bars: createBars(market),
    rights,
    listings: createListings(storage),
  }
  const records = createRecordStore(storage)
  // Expects at least one user; the first lists go to the first one.
  giveFirstLists(records, users[0]!.userId, market.universe)
  const alerts = createAlerts(source, records)
  serveUserIndexes(source, records)
  const late = lateSource(source)
  const [pushes, latePushes] = [createPushes(source), createPushes(late)]
  const troubles = createTroubles()
  const lateSockets = createQuoteSockets({
    path: LATE + socketPaths.quotes,
    pushes: latePushes,
    guards,
    functions: socketFunctions(late, alerts, troubles.interfere),
  })
  // This list feeds three things: the socket routes, the announcement of resets and the dropping
  // of quote connections. A set of sockets added here takes part in all three.
  const quoteSockets = [
    createQuoteSockets({
      path: socketPaths.quotes,
      pushes,
      guards,
      functions: socketFunctions(source, alerts, troubles.interfere),
    }),
    lateSockets,
    createSdkSockets(pushes, localSettings.bodyKey),
  ]
  function announceReset(markets: string[]) {
    for (const sockets of quoteSockets) sockets.announceReset(markets)
  }
  // `/file/get` and `changeCodeTable` must both go through this function, so that a change reaches
  // the table that answers. The module is imported when one of them first asks.
  const codeTable = once(async () => (await import('./files/codeTable')).createCodeTable(source))

  const signOutSocket = createSignOutSocket(socketPaths.signOut, sessions)
  const noticeSocket = createNoticeSocket(socketPaths.notices, sessions)
  const notices = createNotices(market)
  // The search brings a dictionary of its own.
  const reports = lateRoutes(
    ['/report/', '/http-report/', '/queryservice/', '/webservice/', '/API/', '/cache/'],
    async () => {
      const { reportRoutes } = await import('./reports/routes')
      return reportRoutes(source, guards, notices)
    },
  )

  // Order matters where paths collide. Of two equal exact paths the later one stands, because the
  // route table is a map; a prefix match prefers the longer folder. `guarded` lays its guard
  // beneath each route, so a route with a guard of its own keeps it.
  const routes: Route[] = [
    {
      path: serverListPath,
      // `status` and `code` are fields of the JSON body; the HTTP status is set by the server.
      answer: ({ origin }) => ({
        status: 200,
        code: 200,
        data: describeServers(
          origin,
          key.rsakey,
          quoteKey,
          sdkSecretOf(quoteKey, localSettings.bodyKey),
        ),
      }),
    },
    ...accountRoutes(account),
    ...recordRoutes(userRecordPath, records, guards, sessions),
    ...guarded(guards.credentials, quoteRoutes(source, late, alerts.answers)),
    ...reports.routes,
    ...pageRoutes(source, records, notices),
    editorRoute(records, guards, sessions),
    chatRoute(records, guards, sessions),
    ...fileRoutes(market, guards),
    echoRoute,
    {
      path: '/file/get',
      guard: guards.signed,
      // The guard is asked first, so a refused caller does not set off the import.
      answer: async ({ params }) => (await codeTable()).answer(params),
    },
    ...siteRoutes,
    ...controlRoutes({
      ...account,
      market,
      troubles,
      rights,
      drop: {
        // Adds up what each set reports: 2, 0 and 1 make 3.
        quotes: () => quoteSockets.reduce((count, sockets) => count + sockets.drop(), 0),
        notices: noticeSocket.drop,
        signOut: signOutSocket.drop,
      },
      announceReset,
      changeCodeTable: async (params) => (await codeTable()).change(params),
      notify: (title, description) => noticeSocket.push(notices.add(title, description)),
    }),
  ]

  // Port 0 lets the system choose a free one, which is why the result below reads `server.port`
  // and not the option.
  const server = await listen({
    port: options.port ?? 0,
    address: options.address,
    routes,
    sockets: [
      ...quoteSockets.map(({ route }) => route),
      signOutSocket.route,
      noticeSocket.route,
      echoSocket,
    ],
    interfere: troubles.interfere,
  })

  // Begins the loading without holding up the start. A request that comes earlier begins it
  // itself, and both wait for the same promise.
  void reports.load()
  const stops = [
    watchResets(market, announceReset),
    watchResets(late.market, lateSockets.announceReset),
    warmUp(market),
    pushes.stop,
    latePushes.stop,
    keepMarketTime(storage, market.clock),
  ]

  // The accounts are a snapshot of the start: a password changed later does not alter this list.
  return {
    port: server.port,
    url: `http://127.0.0.1:${server.port}`,
    accounts: users.map((user) => ({
      loginName: user.mobile,
      password: passwords.isChanged(user) ? '(changed)' : user.password,
      purpose: user.purpose,
    })),
    // The order counts: first what runs by itself, then the server with its connections, and
    // storage last, since the others were built upon it.
    async close() {
      for (const stop of stops) stop()
      await server.close()
      storage.close()
    },
  }
}
