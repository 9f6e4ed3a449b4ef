import { afterEach, expect, test, vi } from 'vitest'
import { FETCHER, parcelName, RECEIVER } from '../runtime/bridge/protocol'
import { inOrder } from './connection'

afterEach(() => vi.unstubAllGlobals())

test('a long message that comes empty or cut is fetched again, and those behind it wait', async () => {
  const answers = ['', 'lo', 'long']
  vi.stubGlobal('fetch', async () => new Response(answers.shift()))
  const received: string[] = []
  const page = inOrder((text) => received.push(text))
  page[FETCHER](parcelName(1, 'long'))
  page[RECEIVER]('next')
  await vi.waitFor(() => expect(received).toEqual(['long', 'next']))
})

test('a message that fails, or was meant for the page before, stops none behind it', async () => {
  const report = vi.fn()
  vi.stubGlobal('reportError', report)
  vi.stubGlobal('fetch', async (address: string) =>
    address.includes('-1-') ? new Response('', { status: 404 }) : new Response('bad'),
  )
  const received: string[] = []
  const page = inOrder((text) => {
    if (text === 'bad') throw new Error(text)
    received.push(text)
  })
  page[FETCHER](parcelName(1, 'gone'))
  page[FETCHER](parcelName(2, 'bad'))
  page[RECEIVER]('next')
  await vi.waitFor(() => expect(received).toEqual(['next']))
  expect(report).toHaveBeenCalledOnce()
})
