import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, describe, expect, it, vi } from 'vitest'
import { WebSocket } from 'ws'
import { startBackend, type Backend } from '@/backend'
import { createQuotes, TerminalClient } from '@/backend/testing/client'
import { spreadQuery } from '@/backend/testing/spreads'

const password = 'Terminal-2026'
let folder: string
let backend: Backend

const start = () =>
  startBackend({
    clock: '10:30',
    date: 20261225,
    seed: 7,
    securities: 600,
    storage: join(folder, 'records.sqlite'),
  })

const signedIn = async (loginName = '13800000001') => {
  const client = new TerminalClient(backend.url)
  await client.signIn(loginName, password)
  return client
}

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'backend-'))
  backend = await start()
})

afterAll(async () => {
  await backend.close()
  await rm(folder, { recursive: true })
})

describe('signing in', () => {
  it('takes each account down its own road', async () => {
    const client = new TerminalClient(backend.url)
    expect((await client.signIn('13800000001', password)).status).toBe(200)
    expect(client.login.authorities.functionCodes4ContentRights).toEqual([])
    expect(client.login.authorities.functionDatas.map((f) => f.functionCmd)).toEqual(
      expect.arrayContaining(['10100', '10101', '10200']),
    )
    expect((await client.signIn('13800000004', password)).status).toBe(50011)
    expect((await client.signIn('13800000001', 'wrong')).status).not.toBe(200)
  })

  it('prints the link of a reset by mail, which brings the first password back once', async () => {
    const print = vi.spyOn(console, 'error').mockReturnValue()
    const client = await signedIn('13800000006')
    const change = {
      password: client.encrypt(password),
      newPassword: client.encrypt('Changed-2026'),
    }
    await client.account('/passwordmod', change)
    await client.account('/passwordresetemail', { loginName: 'user6@devuzud.example' })
    const link = /http\S+/.exec(print.mock.lastCall![0])![0]
    print.mockRestore()
    expect((await client.signIn('13800000006', password)).status).toBe(50001)

    expect(await (await fetch(link)).text()).toContain('密码已重置为初始密码')
    expect((await client.signIn('13800000006', password)).status).toBe(50005)
    expect(await (await fetch(link)).text()).toBe('验证码错误')
  })

  it('asks for a new password once, and refuses the old one afterwards', async () => {
    const client = new TerminalClient(backend.url)
    expect((await client.signIn('13800000003', password)).status).toBe(50005)
    const change = {
      password: client.encrypt(password),
      newPassword: client.encrypt('Changed-2026'),
    }
    expect((await client.account('/passwordmod', change)).status).toBe(200)
    expect((await client.signIn('13800000003', password)).status).not.toBe(200)
    expect((await client.signIn('13800000003', 'Changed-2026')).status).toBe(200)
  })

  it('refuses a wrong signature and a sign-in that ended elsewhere', async () => {
    const first = await signedIn('13800000002')
    const forged = { ...first.signed(), Signature: '00'.repeat(32) }
    const log = `${first.address('Login')}/myloginlog`
    expect(await first.post(log, {}, forged)).toMatchObject({ status: 401 })
    expect(await first.post(log, {}, first.signed())).toMatchObject({ status: 200 })

    await signedIn('13800000002')
    const refresh = await first.account('/refreshtoken', {
      refreshToken: first.login.refresh_token,
    })
    expect(refresh.status).toBe(430)
    expect(await first.post(log, {}, first.signed())).toMatchObject({ status: 401 })
  })
})

describe('user records', () => {
  it('keep unsent fields and 19-digit ids, and survive a restart', async () => {
    let client = await signedIn('13800000002')
    const { data: id } = await client.record<string>({
      pid: '10003',
      type: 4,
      name: '组合',
      value: 'MQ==',
    })
    expect(id).toMatch(/^\d{19}$/)
    await client.record({ pid: '10003', type: 3, id, name: '改名' })

    await backend.close()
    backend = await start()
    client = await signedIn('13800000002')
    expect(await client.records('10003')).toEqual([
      expect.objectContaining({ id, name: '改名', value: 'MQ==' }),
    ])
  })

  it('give the first account two full watch lists, once', async () => {
    const client = await signedIn()
    const lists = await client.records('10003')
    const sizes = await Promise.all(
      lists.map(async ({ value }) => {
        const ask = {
          ApiName: 'JY.Share.SecuCategory.SingleMapping',
          SecuId: atob(value).split(','),
        }
        return (await client.query(ask)).data.rows.length
      }),
    )
    expect(sizes).toEqual([22, 12])
  })

  it('reads the unescaped form text that the menus send as JSON', async () => {
    const client = await signedIn()
    const user = client.login.userInfo.userId
    const body = `pid=271000&ucode=${user}&type=4&value=3,4,5&name=自定义置顶菜单历史-${user}`
    expect(await client.post(client.address('User'), body, client.signed())).toMatchObject({
      code: 200,
    })
    const [pinned] = await client.records('271000')
    expect(pinned?.value).toBe('3,4,5')
  })
})

type Table = { fields: string[] } & Record<string, unknown[][]>
type Single = { fields: string[] } & Record<string, unknown[]>

const column = (table: { fields: string[] }, row: unknown[], name: string) =>
  row[table.fields.indexOf(name)] as number

interface Frame {
  funcid: string
  data: {
    snapshot?: Single
    server_info?: { finance_grp: { values: string[][] } }
    qsp_alert?: object[]
    qsp_price_diff?: {
      trend_grp: Record<string, number>[]
      qsp_high_value: number
      qsp_low_value: number
    }[]
  }
}

async function open(client: TerminalClient) {
  const socket = new WebSocket(client.socketAddress)
  const frames: string[] = []
  const waiting: (() => void)[] = []
  socket.on('message', (data) => {
    frames.push(String(data))
    for (const look of waiting.splice(0)) look()
  })
  const next = async (fits: (frame: Frame) => boolean): Promise<Frame> => {
    for (;;) {
      const index = frames.findIndex((text) => fits(JSON.parse(text) as Frame))
      if (index >= 0) return JSON.parse(frames.splice(index, 1)[0]!) as Frame
      await new Promise<void>((resolve) => waiting.push(resolve))
    }
  }
  const request = (funcid: number | string, body: object) =>
    socket.send(JSON.stringify({ req: { ver: 1000, funcid, head: { user_key: 'quib' }, body } }))
  // The server speaks first.
  await next(({ funcid }) => funcid === 'hello')
  return { socket, frames, next, request }
}

describe('one market', () => {
  const share = '600519.XSHG'
  const future = 'CU888.XSGE'
  const barFields = 'open_px,high_px,low_px,close_px,business_amount,business_balance'

  const candles = async (client: TerminalClient, fields: object) => {
    const { data } = await client.quote<{ data: { candle: Table } }>('/quote/v1/kline', {
      fields: barFields,
      ...fields,
    })
    return data.candle
  }

  it.each([share, future])('tells the same past day of %s in every form', async (prod_code) => {
    const client = await signedIn()
    const [day] = (await candles(client, { prod_code, date: 20261223, data_count: 1 }))[prod_code]!
    expect(day![0]).toBe(20261223)

    const minutes = await candles(client, {
      prod_code,
      candle_period: 1,
      date: 20261223,
      min_time: 1500,
      data_count: 2000,
    })
    const { data: trend } = await client.quote<{ data: { trend: Table } }>('/quote/v1/trend', {
      prod_code,
      date: 20261223,
      fields: 'min_time,last_px,business_amount',
    })
    const rows = trend.trend[prod_code]!
    // A night session belongs to the next trading day, but keeps its own date and time.
    const from = rows[0]![0] as number
    const bars = minutes[prod_code]!.filter(([time]) => (time as number) > from)
    expect(bars).toHaveLength(rows.length - 1)

    const [, open, high, low, close, volume, turnover] = day as number[]
    const values = (name: string) => bars.map((bar) => column(minutes, bar, name))
    const sum = (numbers: number[]) => numbers.reduce((a, b) => a + b, 0)
    expect(values('open_px')[0]).toBe(open)
    expect(Math.max(...values('high_px'))).toBe(high)
    expect(Math.min(...values('low_px'))).toBe(low)
    expect(values('close_px').at(-1)).toBe(close)
    expect(sum(values('business_amount'))).toBe(volume)
    expect(sum(values('business_balance')) / turnover!).toBeCloseTo(1, 6)
    expect(rows.at(-1)!.slice(1)).toEqual([close, volume])

    // A future's day with its night is longer than one answer.
    const pages = [10_000, 0].map((start_pos) =>
      client.quote<{ data: { tick: Table } }>('/quote/v1/tick', {
        prod_code,
        start_pos,
        date: 20261223,
      }),
    )
    const trades = (await Promise.all(pages)).flatMap(({ data }) => data.tick[prod_code]!)
    const prices = trades.map((row) => row[1] as number)
    expect([prices[0], Math.max(...prices), Math.min(...prices), prices.at(-1)]).toEqual([
      open,
      high,
      low,
      close,
    ])
    expect(sum(trades.map((row) => row[2] as number))).toBe(volume)
  })

  it('shows the present moment alike in board, chart and order book', async () => {
    const client = await signedIn()
    await client.quote('/control/clock', { time: 20261225143007, speed: 0 })
    const { data } = await client.quote<{ data: { snapshot: Single } }>('/quote/v1/real', {
      en_prod_code: share,
      fields: 'last_px,high_px,business_amount,bid_price1,offer_price1,data_timestamp',
    })
    const [last, high, volume, bid, offer, time] = data.snapshot[share] as number[]
    const day = await candles(client, { prod_code: share, data_count: 1 })
    expect(column(day, day[share]![0]!, 'close_px')).toBe(last)
    expect(column(day, day[share]![0]!, 'high_px')).toBe(high)
    expect(column(day, day[share]![0]!, 'business_amount')).toBe(volume)
    const minute = await candles(client, { prod_code: share, candle_period: 2, data_count: 1 })
    expect(minute[share]![0]![0]).toBe(202612251435)
    expect(column(minute, minute[share]![0]!, 'close_px')).toBe(last)
    expect([bid, offer]).toContain(last)
    expect(bid).toBeLessThan(offer!)
    expect(Math.floor(time! / 100_000)).toBe(1430)
  })

  it('is told some seconds later by the second quote server, and alike once it stands still', async () => {
    const client = await signedIn()
    const timesAt = async (speed: number) => {
      await client.quote('/control/clock', { time: 20261225143030, speed })
      const fields = { en_prod_code: share, fields: 'data_timestamp' }
      const servers = ['', '/late'].map((server) =>
        client.quote<{ data: { snapshot: Single } }>(`${server}/quote/v1/real`, fields),
      )
      return (await Promise.all(servers)).map(({ data }) => data.snapshot[share]![0] as number)
    }
    const [first, second] = await timesAt(1)
    expect(second).toBeLessThan(first!)
    expect(new Set(await timesAt(0)).size).toBe(1)
  })
})

/** All markets whose tables the terminal loads when it starts. */
const markets = `
  GL-AMER GL-SAPI GL-LEUM GL-GSPTSE GL-USDIND GL-TWII GL-N225 GL-KS11 GL-NZLD GL-AUST GL-IBEX GL-RUSA
  GL-LDUN GL-GDAXI GL-AEX GL-ATX GL-BFX GL-FCHI GL-OMXSPI GL-MIB GL-SSMI RDNQUSD QPLRVT HK2ML ML2HK
  XSHE XHKG-M RDNQ CCI MMCFES XSHG XBHS XHKG-I NEEQ XHKG-G CCFX XSGE XDCE XZCE XGFE SHGE XINE XDCC CSI
  CNI FXCFES AUCFES BONDCFES.FBR BONDCFES.BNPJI XSGE-O XINE-O CCFX-O XSHO-O XLME XCEC XNYM ICEU ICEE
  CMES XCBT VEPUHS VEPUHK DRAQ-I XNAS XASE XNYS XBCFOPV XBSWOPV XBMM XSZO TQRM-DIS TQRM-IPS TQRM-SPD
`
  .trim()
  .split(/\s+/)

interface Summary {
  finance_mic: string
  market_date: number
  timezone: number
  type_grp: { hq_type_code: string; px_precision: number }[]
}

describe('the way to the first quote', () => {
  it('answers every call of a start in its order', async () => {
    const client = new TerminalClient(backend.url)
    await client.loadServers()
    await client.loadServers()
    expect((await client.signIn('13800000001', password)).status).toBe(200)
    expect(await client.account('/zd/piclist', { picType: 1, picCode: '' })).toMatchObject({
      code: 200,
      data: [],
    })

    const summaries = await Promise.all(
      markets.map((market) =>
        client.quote<{ data: { finance_mic_grp: Summary[] } }>('/quote/v1/market/summary', {
          en_finance_mic: market.split('.')[0]!,
        }),
      ),
    )
    for (const [index, { data }] of summaries.entries()) {
      const [summary] = data.finance_mic_grp
      expect(summary).toMatchObject({ finance_mic: markets[index]!.split('.')[0] })
      expect(summary!.market_date).toBeGreaterThan(20260000)
    }

    // An empty record list makes the terminal create its first group of these five.
    const ids = ['264172', '1', '1055', '3145', '303968']
    const found = await client.query<{ innercode: string; hscode: string }>({
      ApiName: 'JY.Share.SecuCategory.SingleMapping',
      SecuId: ids,
    })
    expect(found.data.rows.map(({ innercode }) => innercode)).toEqual(ids)

    const detail = await client.quote<{
      data: {
        trade_section_biz_grp: Record<string, Record<string, { open_time: number }[]>>
        market_detail_prod_grp: {
          prod_code: string
          hq_type_code: string
          trade_time_rule: number
        }[]
      }
    }>('/quote/v1/market/detail', { finance_mic: 'XSHG' })
    const product = detail.data.market_detail_prod_grp.find((one) => one.prod_code === '600519')!
    expect(product.hq_type_code).toBe('ESA.M')
    const rule = product.trade_time_rule
    expect(detail.data.trade_section_biz_grp[rule]![rule]![0]!.open_time).toBe(930)

    const tree = await client.query<{ platecode: string; parentplatecode: string; name: string }>({
      ApiName: 'SectorTree',
      ParentCode: [0],
      Recursive: true,
    })
    const plates = new Set(tree.data.rows.map(({ platecode }) => platecode))
    expect(plates).toContain('1101001')
    for (const { parentplatecode } of tree.data.rows) {
      expect(parentplatecode === '0' || plates.has(parentplatecode)).toBe(true)
    }
  })

  it('refuses quotes to a stranger, and lets pages of other origins ask first', async () => {
    const client = await signedIn()
    const address = `${backend.url}/quote/v1/real?en_prod_code=600519.XSHG`
    expect(await (await fetch(address)).json()).toMatchObject({ error_code: 2 })
    const preflight = await fetch(address, { method: 'OPTIONS' })
    expect(preflight.headers.get('access-control-allow-origin')).toBe('*')

    // The terminal keeps its first access token for quotes, long after it has run out.
    await client.quote('/control/expire')
    expect(await client.account('/userinfo/v2')).toMatchObject({ status: 401 })
    const quote = await client.quote('/quote/v1/real', { en_prod_code: '600519.XSHG' })
    expect(quote).toHaveProperty('data.snapshot')
  })
})

describe('rankings and lists', () => {
  const rank = async (fields: Record<string, string | number>) => {
    const client = await signedIn()
    const { data } = await client.quote<{ data: { sort: Single } }>('/quote/v1/sort', {
      en_hq_type_code: 'XSHG.ESA,XSHG.KSH,XSHE.ESA,NEEQ.LXJJ',
      data_count: 5000,
      fields: 'px_change_rate,trade_status',
      ...fields,
    })
    const { fields: _fields, ...rows } = data.sort
    return rows
  }

  it('orders both ways, with what has no value at the end of both', async () => {
    const noValue = 2147479278
    const down = Object.values(await rank({ sort_field_name: 'px_change_rate', sort_type: 1 }))
    const up = Object.values(await rank({ sort_field_name: 'px_change_rate', sort_type: 0 }))
    for (const rows of [down, up]) {
      const rates = rows.map(([rate]) => rate as number)
      const first = rates.indexOf(noValue)
      expect(first).toBeGreaterThan(0)
      expect(rates.slice(first).every((rate) => rate === noValue)).toBe(true)
      expect(rows.at(-1)![1]).toBe('STOPT')
    }
    // The share that is new today has no limit.
    const [newest, best, worst] = [down[0]![0], down[1]![0], up[0]![0]] as [number, number, number]
    expect(newest).toBeGreaterThanOrEqual(best)
    expect(best).toBeGreaterThan(worst)
    expect(best).toBeLessThanOrEqual(31)
    expect(worst).toBeGreaterThanOrEqual(-31)
  })

  it('pages through the same order', async () => {
    const field = { sort_field_name: 'business_balance', sort_type: 1 }
    const all = Object.keys(await rank(field))
    const page = Object.keys(await rank({ ...field, start_pos: 10, data_count: 5 }))
    expect(page).toEqual(all.slice(10, 15))
  })

  it('finds securities by code, name and initials', async () => {
    const client = await signedIn()
    const search = async (key: string) => {
      const form = new URLSearchParams({ type: '9999', key, size: '200', WriteType: 'json2' })
      const address = `${client.address('News')}/webservice/keyghost/service`
      const { data } = await client.post<{ data: string }>(
        address,
        form.toString(),
        client.signed(),
      )
      return data.split(';')[0]!.split(',')
    }
    for (const key of ['600519', '贵州茅台', 'GZMT']) {
      const row = await search(key)
      expect([row[1], row[3], row[8], row[9]]).toEqual([
        '贵州茅台',
        '600519.SH',
        '600519.XSHG',
        'XSHG',
      ])
    }
  })
})

describe('history', () => {
  const kline = async (fields: Record<string, string | number>) => {
    const client = await signedIn()
    const { data } = await client.quote<{ data: { candle: Table } }>('/quote/v1/kline', {
      prod_code: '600000.XSHG',
      fields: 'close_px,preclose_px',
      ...fields,
    })
    return data.candle['600000.XSHG'] as number[][]
  }

  it('joins pages at the date asked, until there is nothing older', async () => {
    const newest = await kline({ data_count: 300 })
    expect(newest).toHaveLength(300)
    const older = await kline({ data_count: 300, date: newest[0]![0]! })
    expect(older.at(-1)).toEqual(newest[0])
    const all = await kline({ get_type: 'range', start_date: 20200101, end_date: 20201231 })
    expect(all[0]![0]).toBeGreaterThanOrEqual(20200102)
    expect(all.at(-1)![0]).toBeLessThanOrEqual(20201231)
    const last = await kline({ data_count: 3000, date: 20060101 })
    expect(last.length).toBeLessThan(3000)
  })

  it('adjusts prices as the ex-rights list says', async () => {
    const client = await signedIn()
    const { data } = await client.quote<{ data: { exrights: Record<string, number[][]> } }>(
      '/quote/v1/exrights',
      { en_prod_code: '600000.XSHG' },
    )
    const rights = data.exrights['600000.SS']!
    const [date, , , , , , , factor, addend] = rights.at(-1)!
    const [raw] = await kline({ data_count: 1, date: date!, candle_mode: 0 })
    const [backward] = await kline({ data_count: 1, date: date!, candle_mode: 2 })
    const [forward] = await kline({ data_count: 1, date: date!, candle_mode: 1 })
    expect(backward![1]).toBeCloseTo(factor! * raw![1]! + addend!, 1)
    expect(forward![1]).toBe(raw![1])
    const [before] = await kline({ data_count: 1, date: date! - 10_000, candle_mode: 1 })
    const [rawBefore] = await kline({ data_count: 1, date: date! - 10_000, candle_mode: 0 })
    expect(before![1]).toBeLessThan(rawBefore![1]!)
  })
})

describe('the quote socket', () => {
  it('speaks first, answers a subscription at once and out of hours, and announces a new day', async () => {
    const client = await signedIn()
    await client.quote('/control/clock', { time: 20261225200000, speed: 1 })
    const { socket, frames, next, request } = await open(client)
    request(4001, {
      prod_grp: { field: ['hq_type_code', 'prod_code'], data: [['XSHG', '600519']] },
      fields_level: 0,
      sub_type: 1,
    })
    const { data } = await next((frame) => frame.data.snapshot !== undefined)
    const table = data.snapshot!
    const row = table['600519.XSHG']!
    expect(column(table, row, 'data_timestamp')).toBeGreaterThan(0)
    expect(column(table, row, 'hq_type_code')).toBe('XSHG.ESA.M')
    expect(column(table, row, 'trade_status')).toBe('ENDTR')

    await client.quote('/control/clock', { time: 20261228084500, speed: 1 })
    await next(({ data: { server_info } }) =>
      (server_info?.finance_grp.values ?? []).some(([market]) => market === 'XSHG'),
    )
    expect(frames.every((text) => /"session_prod_code":\d{19}/.test(text))).toBe(true)
    socket.close()
  })

  it('keeps what is refused, and goes on with it once the right is back', async () => {
    const client = await signedIn()
    await client.quote('/control/clock', { time: 20261225103000, speed: 0 })
    await client.quote('/control/rights', { market: 'XSHG' })
    const { socket, frames, next, request } = await open(client)
    request(4001, { prod_grp: { data: [['XSHG', '600519']] }, sub_type: 1 })
    request(4001, { prod_grp: { data: [['XSHE', '000001']] }, sub_type: 1 })
    await next(({ data }) => data.snapshot?.['000001.XSHE'] !== undefined)
    expect(frames.some((text) => text.includes('600519'))).toBe(false)

    await client.quote('/control/rights')
    await next(({ data }) => data.snapshot?.['600519.XSHG'] !== undefined)
    socket.close()
  })

  it('never lets the volume of a day fall while it trades', async () => {
    const client = await signedIn()
    await client.quote('/control/clock', { time: 20261225103000, speed: 60 })
    const { socket, next, request } = await open(client)
    request(4001, { prod_grp: { data: [['XSHG', '600519']] }, sub_type: 1 })
    const lay = createQuotes()
    let volume = 0
    for (let i = 0; i < 12; i++) {
      const { data } = await next((frame) => frame.data.snapshot !== undefined)
      const now = Number(lay(data.snapshot!)['600519.XSHG']!.business_amount)
      expect(now).toBeGreaterThanOrEqual(volume)
      volume = now
    }
    socket.close()
  })

  it('tells each subscriber everything, then what has changed since', async () => {
    const client = await signedIn()
    await client.quote('/control/clock', { time: 20261225103000, speed: 0 })
    async function subscribe() {
      const { next, request } = await open(client)
      const lay = createQuotes()
      request(4001, { prod_grp: { data: [['XSHG', '600519']] }, sub_type: 1 })
      return async () => {
        const table = (await next(({ data }) => data.snapshot !== undefined)).data.snapshot!
        return { fields: table.fields, price: lay(table)['600519.XSHG']!.last_px }
      }
    }
    const hear = await subscribe()
    const whole = await hear()
    for (const price of [1500, 1400]) {
      await client.quote('/control/price', { code: '600519.XSHG', price })
      const change = await hear()
      expect(change.price).toBe(price)
      expect(change.fields.length).toBeLessThan(whole.fields.length / 2)
      expect(change.fields).toEqual(expect.arrayContaining(['prod_code', 'data_timestamp']))
    }
    const hearLater = await subscribe()
    expect(await hearLater()).toEqual({ fields: whole.fields, price: 1400 })
  })
})

describe('what users make for themselves', () => {
  const encode = (body: object) => Buffer.from(JSON.stringify(body)).toString('base64')
  const add = async (client: TerminalClient, pid: string, body: object) => {
    const record = { pid, type: 42, name: '自建', state: 1, value: encode(body) }
    return (await client.record<string>(record)).data
  }

  it('quotes and charts an index of their own from its members', async () => {
    const client = await signedIn()
    await client.quote('/control/clock', { time: 20261225103000, speed: 1 })
    const id = await add(client, '280301', {
      prod_codes: ['600000.XSHG', '000001.XSHE'],
      calc_type: 1,
      calc_base_date: '20261201',
      calc_weight_high: 0,
    })
    const key = `${id}.XUDQ-I`
    const closes = async (prod_code: string) => {
      const { data } = await client.quote<{ data: { candle: Table } }>('/quote/v1/kline', {
        prod_code,
        fields: 'close_px',
        get_type: 'range',
        start_date: 20261201,
        end_date: 20261224,
      })
      return data.candle[prod_code]!.map((bar) => bar[1] as number)
    }
    const [index, ...members] = await Promise.all([key, '600000.XSHG', '000001.XSHE'].map(closes))
    expect(index![0]).toBeCloseTo(1000, 0)
    const growth = members.map((prices) => prices.at(-1)! / prices[0]!)
    expect(index!.at(-1)! / 1000).toBeCloseTo((growth[0]! + growth[1]!) / 2, 3)
  })

  it('strikes an alert once, under the id of its record', async () => {
    const client = await signedIn()
    await client.quote('/control/clock', { time: 20261225103000, speed: 1 })
    const alert = { prod_code: '600519', finance_mic: 'XSHG', end_time: '2027-01-31' }
    const rise = { alert_field_type: 4, alert_expression: 1 }
    const id = await add(client, '280304', { ...alert, ...rise, alert_target_value: 10_000 })
    await add(client, '280304', { ...alert, ...rise, alert_target_value: 99_999_0000 })
    const { socket, frames, next, request } = await open(client)
    request('qsp_alert_subscribe', { en_prod_code: ['600519.XSHG'], sub_type: 1 })
    const { data } = await next((frame) => frame.data.qsp_alert !== undefined)
    expect(data.qsp_alert).toEqual([
      expect.objectContaining({ prod_code: '600519', hq_type_code: 'XSHG', underlying: id }),
    ])
    await new Promise((resolve) => setTimeout(resolve, 1500))
    expect(frames.filter((text) => text.includes('"qsp_alert"'))).toEqual([])
    const results = await client.quote<{ data: { qsp_alert: object[] } }>(
      '/quote/qsp/qsp_alert_query',
    )
    expect(results.data.qsp_alert).toHaveLength(1)
    socket.close()
  })

  it('answers a spread with its series and its figures', async () => {
    const client = await signedIn()
    const { socket, next, request } = await open(client)
    request('qsp_price_diff_query', spreadQuery('IF888.CCFX', '000300.XSHG', { qsp_query_type: 2 }))
    const { data } = await next((frame) => frame.data.qsp_price_diff !== undefined)
    const [spread] = data.qsp_price_diff!
    const { qsp_value, qsp_long_close_price, qsp_short_close_price } = spread!.trend_grp.at(-1)!
    expect(qsp_value).toBeCloseTo(qsp_long_close_price! - qsp_short_close_price!, 4)
    expect(spread!.trend_grp.length).toBeGreaterThan(200)
    expect(spread!.qsp_high_value).toBeGreaterThan(spread!.qsp_low_value)
    socket.close()
  })
})

describe('families', () => {
  let client: TerminalClient
  beforeAll(async () => {
    client = await signedIn()
    await client.quote('/control/clock', { time: 20261225103007, speed: 0 })
  })

  const read = async (key: string, fields: string) => {
    const ask = { en_prod_code: key, fields }
    const { data } = await client.quote<{ data: { snapshot: Single } }>('/quote/v1/real', ask)
    return data.snapshot[key] as number[]
  }

  const summary = async (en_finance_mic: string) => {
    const { data } = await client.quote<{ data: { finance_mic_grp: Summary[] } }>(
      '/quote/v1/market/summary',
      { en_finance_mic },
    )
    return data.finance_mic_grp
  }

  it('moves a spread with the price of one leg, also below zero', async () => {
    const [legs] = await read('RB2705-2710.TQRM-SPD', 'underlying')
    const [near = '', far = ''] = String(legs).split(',')
    const [farPrice] = await read(far, 'last_px')
    for (const gap of [120, -150]) {
      await client.quote('/control/price', { code: near, price: farPrice! + gap })
      expect(await read(near, 'last_px')).toEqual([farPrice! + gap])
      const [spread] = await read('RB2705-2710.TQRM-SPD', 'last_px')
      expect(Math.abs(spread! - gap)).toBeLessThanOrEqual(2)
    }
  })

  it('lists a block in its order, with the fields that tell its members apart', async () => {
    const { data } = await client.quote<{ data: { sort: Single } }>('/quote/v1/block/sort', {
      prod_code: 'REPO.R.XBMM',
      sort_field_name: 'rinking',
    })
    const { fields: _fields, ...rows } = data.sort
    const terms = Object.values(rows).map((row) => column(data.sort, row, 'business_term'))
    expect(terms).toEqual(['1D', '7D', '14D', '21D', '1M'])
  })

  it('dates each type, and a fixing by the day before until it is fixed', async () => {
    const [money] = await summary('MMCFES')
    expect(money).toMatchObject({ market_date: 20261225 })
    expect(money!.type_grp).toEqual(
      expect.arrayContaining([
        expect.objectContaining({ hq_type_code: 'CPR', init_date: 20261225 }),
        expect.objectContaining({ hq_type_code: 'CBSA', init_date: 20261224 }),
      ]),
    )
  })

  it('takes the times of a range of ticks by the minute too', async () => {
    const { data } = await client.quote<{ data: { tick: Table } }>('/quote/v1/tick_range', {
      prod_code: 'R007.MMCFES',
      start_date_time: 202612251001,
      end_date_time: 202612251002,
    })
    const times = data.tick['R007.MMCFES']!.map(([time]) => time)
    expect([times[0], times.at(-1)]).toEqual([20261225100102, 20261225100259])
  })

  it('refuses one list, or a whole market, until the rights are given back', async () => {
    const listOf = (en_hq_type_code: string) => client.quote('/quote/v1/sort', { en_hq_type_code })
    const block = () => client.quote('/quote/v1/block/sort', { prod_code: 'REPO.R.XBMM' })
    await client.quote('/control/rights', { market: 'MMCFES.CPR' })
    expect(await listOf('MMCFES.CPR')).toMatchObject({ error_code: 2, code: 401 })
    expect(await block()).toMatchObject({ code: 401 })
    expect(await listOf('MMCFES.CBSA')).toHaveProperty('data.sort')
    expect(await summary('MMCFES')).toHaveLength(1)

    await client.quote('/control/rights', { market: 'MMCFES' })
    expect(await listOf('MMCFES.CBSA')).toMatchObject({ code: 401 })
    expect(await summary('MMCFES,XSHG')).toMatchObject([{ finance_mic: 'XSHG' }])

    await client.quote('/control/rights')
    expect(await block()).toHaveProperty('data.sort')
  })
})

describe('trouble on demand', () => {
  it('fails, delays and counts calls, and sets a price', async () => {
    const client = await signedIn()
    await client.quote('/control/trouble', { path: '/quote/v1/real', kind: 'fail', times: 1 })
    const ask = () =>
      client.quote<{ data: { snapshot: Single } }>('/quote/v1/real', {
        en_prod_code: '600000.XSHG',
        fields: 'last_px',
      })
    expect(await ask()).toMatchObject({ error_code: 1 })
    expect(await ask()).toHaveProperty('data.snapshot')
    await client.quote('/control/price', { code: '600000.XSHG', price: 9.99 })
    await client.quote('/control/clock', { time: 20261225103200, speed: 0 })
    const log = await client.quote<{ params: object }[]>('/control/log', { path: '/quote/v1/real' })
    expect(log.at(-1)!.params).toMatchObject({ en_prod_code: '600000.XSHG' })
    expect(JSON.stringify(log)).not.toContain(client.login.refresh_token)
  })
})
