import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, describe, expect, it } from 'vitest'
import { startBackend, type Backend } from '@/backend'
import { TerminalClient } from '@/backend/testing/client'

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
    let client = await signedIn()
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
    client = await signedIn()
    const { data } = await client.record<{ items: unknown[] }>({ pid: '10003', type: 1 })
    expect(data.items).toEqual([expect.objectContaining({ id, name: '改名', value: 'MQ==' })])
  })

  it('reads the unescaped form text that the menus send as JSON', async () => {
    const client = await signedIn()
    const user = client.login.userInfo.userId
    const body = `pid=271000&ucode=${user}&type=4&value=3,4,5&name=自定义置顶菜单历史-${user}`
    expect(await client.post(client.address('User'), body, client.signed())).toMatchObject({
      code: 200,
    })
    const { data } = await client.record<{ items: { value: string }[] }>({ pid: '271000', type: 1 })
    expect(data.items[0]?.value).toBe('3,4,5')
  })
})
