/*
 * Encrypts samples in the form that `revealPassword` still decrypts, and expects the text back, or
 * an empty string where it cannot be read.
 */
import { createCipheriv } from 'node:crypto'
import { expect, test } from 'vitest'
import { settings } from '../../settings'
import { revealPassword } from './storedPassword'

function earlierForm(content: string | Buffer, key = settings().bodyKey) {
  const cipher = createCipheriv('aes-128-cbc', key, settings().bodyVector)
  return Buffer.concat([cipher.update(content), cipher.final()]).toString('base64')
}

// Cutting off four base64 characters removes three bytes: the single block of 16 becomes 13, which
// is no whole block.
test.each([
  ['under our key', earlierForm('密码-2026'), '密码-2026'],
  ['under another key', earlierForm('密码-2026', 'ANOTHERSECRETKEY'), ''],
  ['that is no text', earlierForm(Buffer.from([0xff, 0xfe])), ''],
  ['that is cut off', earlierForm('密码-2026').slice(4), ''],
])('a password of an earlier version %s', (_, stored, password) => {
  expect(revealPassword(stored)).toBe(password)
})
