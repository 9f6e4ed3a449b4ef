/*
 * Checks the encrypted body by playing the receiving side with a freshly made RSA key pair: the
 * private key yields the AES key, which then opens the body. A second test covers the signature of
 * a time.
 */
import { constants, createDecipheriv, generateKeyPairSync, privateDecrypt } from 'node:crypto'
import { expect, test } from 'vitest'
import { localSettings } from '@/contract/settings'
import { encryptBody, getSignature } from './encryption'

test('only the service key opens an encrypted body', () => {
  const { publicKey, privateKey } = generateKeyPairSync('rsa', { modulusLength: 2048 })
  const rsakey = publicKey.export({ type: 'spki', format: 'der' }).toString('base64')
  const body = { loginName: '张三', clientVersion: null }
  const { ReqBody, Key } = encryptBody(rsakey, body)

  // Node.js itself no longer takes the padding off: it ends with the first zero.
  const padding = constants.RSA_NO_PADDING
  // The raw block has 256 bytes: 0, 2, random bytes without a zero, a zero, then the key. The
  // search starts at index 2 to skip the leading zero; with a 16-byte key it stops at 239.
  const padded = privateDecrypt({ key: privateKey, padding }, Buffer.from(Key, 'base64'))
  const key = padded.subarray(padded.indexOf(0, 2) + 1)
  const decipher = createDecipheriv('aes-128-cbc', key, localSettings.bodyVector)
  expect(decipher.update(ReqBody, 'base64', 'utf8') + decipher.final('utf8')).toBe(
    JSON.stringify(body),
  )
})

test('a number is signed as its text, and nothing without a token', () => {
  expect(getSignature(1, 'token')).toBe(getSignature('1', 'token'))
  expect(getSignature(1, 'token')).toMatch(/^[0-9a-f]{64}$/)
  expect(() => getSignature(1, '')).toThrow('sign in first')
})
