import { expect, it, vi } from 'vitest'

const { publish } = vi.hoisted(() => ({ publish: vi.fn() }))
vi.mock('../zuf', () => {
  const serverlist = [{ name: 'Web', value: 'https://web.example/web' }]
  const storage = { get: async () => JSON.stringify({ serverlist }) }
  return { zuf: { channel: { publish }, api: { storage } } }
})
const { ipcMessage } = await import('./ipcMessage')

it('publishes the messages of listed servers alone', async () => {
  const data = { channel: 'openWarning', type: 1 }
  for (const origin of [
    'https://other.example',
    'https://web.example:8443',
    'null',
    'https://web.example',
  ])
    await ipcMessage({ origin, data })
  await ipcMessage({ origin: 'https://web.example', data: null })
  expect(publish.mock.calls).toEqual([['openWarning', data]])
})
