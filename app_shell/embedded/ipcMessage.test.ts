/*
 * Sends one message from several origins, then an empty one from the listed origin, and expects a
 * single publication.
 */
import { expect, it, vi } from 'vitest'

const { publish } = vi.hoisted(() => ({ publish: vi.fn() }))
vi.mock('../zuf', () => {
  const webview = { getListedOrigins: () => ['https://web.example'] }
  return { zuf: fakeZuf({ channel: { publish }, api: { webview } }) }
})
const { ipcMessage } = await import('./ipcMessage')

it('publishes the messages of listed servers alone', () => {
  const data = { channel: 'openWarning', type: 1 }
  // An origin must match as a whole, so another port is refused, as is the text 'null'.
  for (const origin of [
    'https://other.example',
    'https://web.example:8443',
    'null',
    'https://web.example',
  ])
    ipcMessage({ origin, data })
  ipcMessage({ origin: 'https://web.example', data: null })
  expect(publish.mock.calls).toEqual([['openWarning', data]])
})
