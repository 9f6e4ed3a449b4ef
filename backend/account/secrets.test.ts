/*
 * Creates the service key repeatedly over one storage and compares the public keys, then proves by
 * a round trip that the replacement works.
 */
import { expect, it } from 'vitest'
import { openStorage } from '../storage'
import { createServiceKey, encryptFor } from './secrets'

it('the key of the service stays, and another one takes the place of a damaged one', async () => {
  const storage = openStorage()
  const start = async () => (await createServiceKey(storage)).rsakey
  const first = await start()
  expect(await start()).toBe(first)

  // The Base64 text of the key contains an M, so this makes it unreadable.
  storage.exec("UPDATE service_key SET pem = replace(pem, 'M', '?')")
  const second = await createServiceKey(storage)
  expect(second.rsakey).not.toBe(first)
  expect(String(second.decrypt(encryptFor(second.rsakey, Buffer.from('secret'))))).toBe('secret')
  expect(await start()).toBe(second.rsakey)
})
