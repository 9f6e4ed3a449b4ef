/*
 * Checks that late code is not loaded while the server is away, and that code once loaded is still
 * returned offline.
 */
import { expect, it, vi } from 'vitest'
import { lateCode } from './lateCode'

/**
 * The mocked store hands out this same object, so writing to it switches the network during the
 * test.
 */
const common = { networkStatus: 'OFFLINE' }
vi.mock('../flags', async (flags) => ({ ...(await flags()), isWeb: true }))
vi.mock('../store/common', () => ({ useCommonStore: () => common }))

it('is not asked of a server that is away, and stays once it has come', async () => {
  vi.stubGlobal('fetch', () => Promise.reject(new Error('away')))
  const load = vi.fn(async () => 'code')
  const code = lateCode(load)
  await expect(code()).rejects.toThrow('away')
  expect(load).not.toHaveBeenCalled()

  common.networkStatus = 'ONLINE'
  expect(await code()).toBe('code')
  common.networkStatus = 'OFFLINE'
  expect(await code()).toBe('code')
})
