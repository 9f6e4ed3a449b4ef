/*
 * Sends requests through the real client and checks what reaches the network, the log and the
 * caller. Only the ends are faked: the browser's fetch, the host's interface zuf and the log.
 * Ordinary requests arrive at fetch, writes at sendByMain. The modules are loaded once, so what
 * they remember of tokens and renewals passes from test to test; tests that depend on it take a
 * fresh token or move the clock on.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'

const log = vi.fn()
const user = { userInfo: { userId: 'u1' }, refresh_token: 'r1' }
const serverList = { serverlist: [{ name: 'quote_mac', value: 'a=b,app_key=k1' }] }
const settings = { fundDataHost: '' }
/**
 * Read by the fake getToken at each call, so a test changes the token of the next request by
 * assigning to it.
 */
let token = 'first'
const userInfo = vi.fn(async () => JSON.stringify(user))
const readStored = vi.fn(async () => JSON.stringify(serverList))
const refreshToken = vi.fn(async () => JSON.stringify({ status: 500 }))
const sendByMain = vi.fn()

vi.mock('@/app_shell/utils/log', () => ({ log }))
vi.mock('@/app_shell/zuf', () => ({
  zuf: fakeZuf({
    api: {
      client: { settings },
      net: { fetch: sendByMain },
      storage: { get: readStored },
      user: { userInfo, refreshToken },
      pluginFin: { getToken: async () => token },
      tool: { getSignature: async (value: number, key: string) => `${value} by ${key}` },
    },
  }),
}))

/**
 * Loaded here and not by a static import: vi.mock is hoisted, and its factories, which run at the
 * first import, need the constants above to exist already.
 */
const { hqDataGet, hqDataGetOrPost, hqDataPost } = await import('./client')
const { excel } = await import('../requests/excel')
const { servers } = await import('../silence')
const { setDataAddress, setNewsAddress, setQuoteHostResolver } = await import('./route')

const fetch = vi.fn()
const answer = (reply: unknown) => fetch.mockResolvedValueOnce(new Response(JSON.stringify(reply)))
/**
 * With fullUrl the path is the whole address and no quote credentials are added; isWrite sends the
 * request through the host instead of fetch.
 */
const write = { fullUrl: true, paramsInBody: true, isWrite: true }
const lastCall = () => fetch.mock.lastCall as [string, RequestInit]

beforeEach(() => {
  vi.stubGlobal('fetch', fetch)
  setQuoteHostResolver(() => 'http://quotes')
  setNewsAddress('http://news')
  setDataAddress('http://data')
})
// Forgets the recorded calls but leaves implementations in place, so a test that gives fetch a
// lasting one has to reset it itself.
afterEach(() => vi.clearAllMocks())

test('quote requests carry the credentials and the token of the moment, news requests only the token', async () => {
  answer({ data: 1 })
  await hqDataGet('/quote/v1/kline', { prod_code: '600000.XSHG' })
  expect(lastCall()[0]).toBe(
    'http://quotes/quote/v1/kline?prod_code=600000.XSHG&app_key=k1&auth_id=u1&user_token=r1',
  )
  token = 'second'
  answer({ data: 1 })
  await hqDataPost('/queryservice/news/list/f9', { a: 1 }, { paramsInBody: true, jsonBody: true })
  const [address, { body, headers }] = lastCall()
  expect([address, body]).toEqual(['http://news/queryservice/news/list/f9', '{"a":1}'])
  // The fake getSignature answers with the time and the key, so the ending shows that the token of
  // this very request has signed it.
  expect(headers).toMatchObject({
    Authorization: 'Bearer second',
    Signature: expect.stringMatching(/by second$/),
  })
})

test('what is too long for an address travels in the body, with the same credentials', async () => {
  // A comma takes three characters once encoded: 500 codes make 500 * 11 + 499 * 3 = 6,997 and fit
  // into 8,000 with the credentials, 600 make 8,397 and do not.
  const codes = (count: number) => Array(count).fill('600000.XSHG').join()
  for (const [count, method] of [
    [500, undefined],
    [600, 'POST'],
  ] as const) {
    answer({ data: 1 })
    await hqDataGetOrPost('/quote/v1/sort', { en_prod_code: codes(count) })
    const [address, request] = lastCall()
    expect([address.length <= 8_000, request.method]).toEqual([true, method])
    const fields = new URLSearchParams((request.body as string) ?? address.split('?')[1])
    expect(Object.fromEntries(fields)).toMatchObject({
      en_prod_code: codes(count),
      user_token: 'r1',
    })
  }
})

test('the sign-in and the server list are read once for each token', async () => {
  // A new Response for each call, because a body can be read only once.
  fetch.mockImplementation(async () => Response.json({ data: 1 }))
  token = 'third'
  await Promise.all([hqDataGet('/quote/v1/real'), hqDataGet('/quote/v1/trend')])
  await hqDataPost('/quote/v1/real')
  expect([userInfo, readStored].map(({ mock }) => mock.calls.length)).toEqual([1, 1])

  token = 'fourth'
  user.refresh_token = 'r2'
  await hqDataGet('/quote/v1/real')
  expect(lastCall()[0]).toContain('user_token=r2')
  ;[token, user.refresh_token] = ['first', 'r1']
  fetch.mockReset()
})

describe('a refusal', () => {
  // Does what a successful renewal does for the client: from then on getToken gives another token.
  const accept = async () => {
    token = 'new'
    return JSON.stringify({ status: 200 })
  }
  const refusal = { error_code: 2, code: 401 }

  let now = Date.now()

  // Only Date is faked, so promises and timers run on as usual while a test moves the clock that
  // the pauses between renewals are measured by.
  beforeEach(() => {
    // Long after the renewals of the test before.
    vi.useFakeTimers({ now: (now += 300_000), toFake: ['Date'] })
    token = 'old'
    // Accepts whoever brings the new token, except under /secret, which stays refused whatever the
    // token is.
    fetch.mockImplementation(async (address: string, { headers }: { headers: object }) =>
      Response.json(
        address.includes('/secret') || !Object.values(headers).includes('Bearer new')
          ? refusal
          : { data: 1 },
      ),
    )
  })
  afterEach(() => {
    fetch.mockReset()
    refreshToken.mockReset()
    vi.useRealTimers()
  })

  test('of an old token is asked again with a new one, which is renewed once for all', async () => {
    refreshToken.mockImplementation(accept)
    // The second is a POST but not marked as a write, so it may be sent again like the GET.
    const requests = [hqDataGet('/quote/v1/real'), hqDataPost('/report/query')]
    expect(await Promise.all(requests)).toEqual([{ data: 1 }, { data: 1 }])
    expect(refreshToken).toHaveBeenCalledTimes(1)
  })

  test('of an old token is the end of a write, which its sender may make anew', async () => {
    refreshToken.mockImplementation(accept)
    sendByMain.mockResolvedValue(JSON.stringify(refusal))
    const refused = hqDataPost('http://records', { type: 3 }, write)
    await expect(refused).rejects.toMatchObject({ error_code: 2 })
    // The token is renewed for later requests, yet the write went out once: send repeats nothing
    // that has isWrite and throws the refusal instead.
    expect([sendByMain, fetch, refreshToken].map(({ mock }) => mock.calls.length)).toEqual([
      1, 0, 1,
    ])
    expect(sendByMain.mock.lastCall).toMatchObject([
      'http://records',
      { method: 'POST', data: 'type=3', headers: { Authorization: 'Bearer old' } },
    ])
  })

  test('of a new token says who may not, at once, and is logged without secrets', async () => {
    refreshToken.mockImplementation(accept)
    await expect(hqDataGet('/quote/v1/secret')).rejects.toEqual(refusal)
    vi.advanceTimersByTime(1_000)
    // This one starts out with the new token. Its refusal is about rights, so it must not lead to
    // a second renewal.
    await expect(hqDataGet('/quote/v1/secret')).rejects.toEqual(refusal)
    expect(refreshToken).toHaveBeenCalledTimes(1)
    expect(log.mock.lastCall![0]).toContain('接口：http://quotes/quote/v1/secret')
    expect(log.mock.lastCall![0]).not.toMatch(/k1|r1/)
  })

  test.each([
    ['has failed', 5_000, async () => JSON.stringify({ status: 500 })],
    ['had no answer', 5_000, () => Promise.reject(new Error('silence'))],
    ['brought no tokens', 5_000, async () => '{}'],
    ['was refused', 60_000, async () => JSON.stringify({ status: 401 })],
  ])('whose renewal %s is a failure, and renewed again %i ms later', async (_, pause, renew) => {
    refreshToken.mockImplementationOnce(renew).mockImplementation(accept)
    const ask = () => hqDataGet('/quote/v1/real')
    // Asks at 0 ms and at 4,999 or 59,999 ms: both fail on the one failed renewal. The error is
    // that of the renewal, without a code, since 401 would tell the caller that the user has no
    // rights.
    for (const time of [0, pause - 1]) {
      vi.advanceTimersByTime(time)
      await expect(ask()).rejects.not.toHaveProperty('code')
    }
    vi.advanceTimersByTime(1)
    expect(await ask()).toEqual({ data: 1 })
    expect(refreshToken).toHaveBeenCalledTimes(2)
  })
})

test('a cancelled request leaves no line in the log, and its handle stays in the page', async () => {
  const handle = new AbortController()
  // Aborts before it throws, as a real cancelled fetch would: send looks at signal.aborted to tell
  // a cancelled request from a silent server.
  fetch.mockImplementationOnce(async () => {
    handle.abort()
    throw new DOMException('', 'AbortError')
  })
  const search = hqDataPost(
    'http://search',
    { key: 'A', __abortController__: handle },
    { fullUrl: true, paramsInBody: true },
  )
  await expect(search).rejects.toThrow()
  expect(lastCall()[1].body).toBe('key=A')
  expect(log).not.toHaveBeenCalled()
})

/**
 * Stands for silence: it does not resolve, and ends only when the signal is aborted.
 */
const untilAborted = (signal: AbortSignal) =>
  new Promise((_, reject) =>
    signal.addEventListener('abort', () => reject(new DOMException('', 'AbortError'))),
  )

const pause = (time: number) => new Promise<void>((resolve) => void setTimeout(resolve, time))

type Pull = (controller: ReadableStreamDefaultController) => unknown
const bodyOf = (pull: Pull) =>
  new Response(new ReadableStream({ pull: async (controller) => void (await pull(controller)) }))

test.each([
  ['never answers', untilAborted],
  ['stops in the middle', async (signal: AbortSignal) => bodyOf(() => untilAborted(signal))],
])('a request to a server that %s fails, and is logged', async (_, serve) => {
  vi.useFakeTimers()
  fetch.mockImplementationOnce((_: string, { signal }: RequestInit) => serve(signal!))
  // The caller's handle is not aborted, so the end of the wait counts as a failure and is logged.
  // The catch is attached at once because the rejection comes while the clock is being advanced,
  // before anything awaits the outcome.
  const outcome = hqDataGet('/quote/v1/kline', {
    __abortController__: new AbortController(),
  }).catch((error: Error) => error.message)
  await vi.advanceTimersByTimeAsync(30_000)
  vi.useRealTimers()
  expect(await outcome).toContain('No answer')
  expect(log.mock.lastCall![0]).toContain('/quote/v1/kline')
})

// sendByMain fails with something other than a SyntaxError, which send takes for no answer at all;
// an unreadable answer would still count as one.
test('a write without an answer is a silence that others hear of, and is logged', async () => {
  const silent = vi.fn()
  servers.addEventListener('silent', silent, { once: true })
  sendByMain.mockRejectedValueOnce(new Error('No answer'))
  await expect(hqDataPost('http://records', { type: 3 }, write)).rejects.toThrow('No answer')
  expect(silent).toHaveBeenCalledOnce()
  expect(log.mock.lastCall![0]).toContain('接口：http://records')
})

test('a slow line may take minutes for an answer, as long as something comes', async () => {
  vi.useFakeTimers()
  // Twelve pieces and the closing take 20 s each, 260 s in all. That is far beyond the 30 s after
  // which a silent server has failed, so the wait has to begin again with each piece.
  const pieces = [...'{"data":"行"}'].map((piece) => new TextEncoder().encode(piece))
  fetch.mockImplementationOnce(async (_: string, { signal }: RequestInit) =>
    bodyOf(async (controller) => {
      await Promise.race([pause(20_000), untilAborted(signal!)])
      const piece = pieces.shift()
      if (piece) controller.enqueue(piece)
      else controller.close()
    }),
  )
  const outcome = hqDataGet('/quote/v1/kline')
  await vi.advanceTimersByTimeAsync(300_000)
  vi.useRealTimers()
  expect(await outcome).toEqual({ data: '行' })
})

test('a request that waits for a free connection is not late: its time begins with its turn', async () => {
  vi.useFakeTimers()
  // Six connections at 8 s an answer need four rounds for 20 requests, so the last answers come
  // after 32 s. Counted from the call, those would be late.
  const lanes = Array.from({ length: 6 }, () => Promise.resolve())
  let sent = 0
  // As an engine does: each connection takes the next request once it has its answer.
  fetch.mockImplementation((_: string, { signal }: RequestInit) => {
    const answered = lanes[sent % 6]!.then(() => pause(8_000))
    lanes[sent++ % 6] = answered
    const answer = answered.then(() => Response.json({ data: 1 }))
    return Promise.race([answer, untilAborted(signal!)])
  })
  const outcome = Promise.all(Array.from({ length: 20 }, () => hqDataGet('/quote/v1/real')))
  await vi.advanceTimersByTimeAsync(60_000)
  vi.useRealTimers()
  expect(await outcome).toHaveLength(20)
  fetch.mockReset()
})

test.each([
  ['', 'http://quotes'],
  ['https://funds', 'https://funds'],
])('with the host %j the static data of funds come from %s', async (setting, host) => {
  // Changes the object that the fake zuf holds, after the modules are loaded: the host has to be
  // looked up when the request is made.
  settings.fundDataHost = setting
  answer({ data: 1 })
  await excel.getFundExcelData()
  expect(lastCall()[0]).toBe(`${host}/quotev2/quote_mbq/static_data_service`)
})
