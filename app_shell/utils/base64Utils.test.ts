/*
 * Checks that texts survive the stored form, and that the reader also takes ordinary UTF-8, line
 * breaks, incomplete padding and plain bytes.
 */
import { expect, it } from 'vitest'
import { base64Decode, base64Encode } from './base64Utils'

// U+0000 becomes the bytes C0 80, and the two units of 📈 three bytes each, hence eight digits.
it.each([
  ['', ''],
  ['abc', 'YWJj'],
  ['é', 'w6k='],
  ['中', '5Lit'],
  ['\0', 'wIA='],
  ['📈', '7aC97bOI'],
])('stores %j as %s and reads it back', (text, stored) => {
  expect(base64Encode(text)).toBe(stored)
  expect(base64Decode(stored)).toBe(text)
})

it('reads texts that other clients wrote', () => {
  const record = JSON.stringify({ name: '自选股 📈', items: ['600000.XSHG'] })
  const ordinary = Buffer.from(record, 'utf8').toString('base64')
  expect(base64Decode(ordinary)).toBe(record)
  expect(base64Decode(ordinary.replace(/(.{7})/g, '$1\r\n'))).toBe(record)
})

// One digit holds six bits, too few for a byte, so 'Y' reads as nothing.
it.each([
  ['YQ', 'a'],
  ['YW=', 'a'],
  ['Y', ''],
  ['=YWJj', 'abc'],
])('reads the incomplete %s', (stored, text) => {
  expect(base64Decode(stored)).toBe(text)
})

it('takes and gives bytes', () => {
  expect(base64Encode([255, 0, 1, 2], true)).toBe('/wABAg==')
  expect(base64Decode('/wABAg==', true)).toEqual([255, 0, 1, 2])
  expect(base64Decode('5Lit', true, 'u')).toEqual([0x4e2d])
})
