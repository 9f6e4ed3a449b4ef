/*
 * Checks where the log goes and which token goes with a batch. The logger is a mock, so the test
 * takes the options that logUpload registered and calls bodyFormat itself, as a transport would.
 */
import { expect, it, vi } from 'vitest'
import type { LogUploadOptions } from '@/contract/services/runtime'
import { upload } from './index'

const session = vi.hoisted(() => ({ authorization: vi.fn<() => string | null>() }))
const logger = vi.hoisted(() => ({ config: vi.fn(), submitTo: vi.fn() }))
vi.mock('../user/heldSession', () => session)
vi.mock('../user/networkSettings', () => ({ PRODUCT_CODE: 'product' }))
vi.mock('../../runtime/logger', () => ({ logger }))
vi.mock('../../runtime/sites', () => ({
  storedServers: () => ({ serverlist: [{ name: 'Login', value: 'https://account.example' }] }),
}))

it('sends each batch with the token of its moment, and the last ones with that of the session', async () => {
  // Used up by logUpload, which puts this token into the first headers.
  session.authorization.mockReturnValueOnce('Bearer first')
  await upload.logUpload({ siteName: 'site' })
  const { url, headers, bodyFormat } = logger.submitTo.mock.lastCall![0] as LogUploadOptions
  expect(url).toBe('https://account.example/uploaderrorlogs')

  // One transport serves the three batches, since a token has to last from one to the next.
  const transport = { headers: { ...headers }, profileSet: {} }
  // Null stands for an ended session: the first batch keeps "first", the second takes "second",
  // and the third keeps that.
  const tokens = [null, 'Bearer second', null].map((token) => {
    session.authorization.mockReturnValueOnce(token)
    bodyFormat!([], transport)
    return transport.headers.Authorization
  })
  expect(tokens).toEqual(['Bearer first', 'Bearer second', 'Bearer second'])
})
