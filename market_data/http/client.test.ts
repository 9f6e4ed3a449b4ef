import { afterEach, beforeEach, expect, test, vi } from 'vitest'

const log = vi.fn()
const user = { userInfo: { userId: 'u1' }, refresh_token: 'r1' }
const serverList = { serverlist: [{ name: 'quote_mac', value: 'a=b,app_key=k1' }] }
const settings = { fundDataHost: '' }
let token = 'first'
const userInfo = vi.fn(async () => JSON.stringify(user))
const readStored = vi.fn(async () => JSON.stringify(serverList))
const refreshToken = vi.fn(async () => JSON.stringify({ status: 500 }))

vi.mock('@/app_shell/utils/log', () => ({ log }))
vi.mock('@/app_shell/zuf', () => ({
  zuf: {
    api: {
      client: { settings },
      storage: { get: readStored },
      user: { userInfo, refreshToken },
      pluginFin: { getToken: async () => token },
      tool: { getSignature: async (value: number, key: string) => `${value} by ${key}` },
    },
  },
}))

const { hqDataGet, hqDataPost } = await import('./client')
const { excel } = await import('../requests/excel')
const { setDataAddress, setNewsAddress, setQuoteHostResolver } = await import('./route')

const fetch = vi.fn()
const answer = (reply: unknown) => fetch.mockResolvedValueOnce(new Response(JSON.stringify(reply)))
const lastCall = () => fetch.mock.lastCall as [string, RequestInit]

beforeEach(() => {
  vi.stubGlobal('fetch', fetch)
  setQuoteHostResolver(() => 'http://quotes')
  setNewsAddress('http://news')
  setDataAddress('http://data')
})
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
  expect(headers).toMatchObject({
    Authorization: 'Bearer second',
    Signature: expect.stringMatching(/by second$/),
  })
})

test('the sign-in and the server list are read once for each token', async () => {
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

test('a refusal fails, says who may not, and is logged without secrets', async () => {
  answer({ error_code: 2 })
  await expect(hqDataGet('/quote/v1/real')).rejects.toEqual({ error_code: 2, code: 401 })
  expect(log.mock.lastCall![0]).toContain('接口：http://quotes/quote/v1/real')
  expect(log.mock.lastCall![0]).not.toMatch(/k1|r1/)
})

test('requests that an old token has failed are sent again with a new one, which is asked for once', async () => {
  vi.useFakeTimers({ now: Date.now() + 120_000, toFake: ['Date'] })
  token = 'old'
  refreshToken.mockImplementationOnce(async () => {
    token = 'new'
    return JSON.stringify({ status: 200 })
  })
  fetch.mockImplementation(async (_: string, { headers }: { headers: Record<string, string> }) =>
    Response.json(headers.Authorization === 'Bearer new' ? { data: 1 } : { error_code: 2 }),
  )
  const requests = [hqDataGet('/quote/v1/real'), hqDataPost('/report/query')]
  expect(await Promise.all(requests)).toEqual([{ data: 1 }, { data: 1 }])
  expect(refreshToken).toHaveBeenCalledTimes(1)
  fetch.mockReset()
  vi.useRealTimers()
})

test('a cancelled request leaves no line in the log, and its handle stays in the page', async () => {
  const handle = new AbortController()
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

const untilAborted = (signal: AbortSignal) =>
  new Promise((_, reject) =>
    signal.addEventListener('abort', () => reject(new DOMException('', 'AbortError'))),
  )

test.each([
  ['never answers', untilAborted],
  ['stops in the middle', async (signal: AbortSignal) => ({ json: () => untilAborted(signal) })],
])('a request to a server that %s fails, and is logged', async (_, serve) => {
  vi.useFakeTimers()
  fetch.mockImplementationOnce((_: string, { signal }: RequestInit) => serve(signal!))
  const outcome = hqDataGet('/quote/v1/kline', {
    __abortController__: new AbortController(),
  }).catch((error: Error) => error.message)
  await vi.advanceTimersByTimeAsync(30_000)
  vi.useRealTimers()
  expect(await outcome).toContain('No answer')
  expect(log.mock.lastCall![0]).toContain('/quote/v1/kline')
})

test.each([
  ['', 'http://quotes'],
  ['https://funds', 'https://funds'],
])('with the host %j the static data of funds come from %s', async (setting, host) => {
  settings.fundDataHost = setting
  answer({ data: 1 })
  await excel.getFundExcelData()
  expect(lastCall()[0]).toBe(`${host}/quotev2/quote_mbq/static_data_service`)
})
