/*
 * Checks helpers of several plugins with fixed input: the quoting of CSV, the reading of process
 * lists and ports, and the readings of a character.
 */
import { expect, test } from 'vitest'
import { toCsv } from './excel'
import { pinyin } from './pinyin'
import { addInPort, findListeners } from './tool/exit'

test('values that hold separators are quoted', () => {
  expect(toCsv([['a', 'b,c', 'say "d"'], [1]])).toBe('\uFEFFa,"b,c","say ""d"""\n1\n')
})

test('only listeners of the named programs are ended', () => {
  // The first letter of a line is its field mark: "caddin" names the program "addin".
  expect(findListeners('p12\ncaddin\np13\ncdatabase\n', ['addin'])).toEqual([12])
  // Missing, too large and fractional ports fall back to the default.
  expect([undefined, '70000', '1.5', '8080'].map(addInPort)).toEqual([58890, 58890, 58890, 8080])
})

test('a character with several readings answers them all', async () => {
  const [heavy, celebrate] = await pinyin('重庆', { style: 'first-letter', heteronym: true })
  expect(heavy).toEqual(expect.arrayContaining(['c', 'z']))
  expect(celebrate).toEqual(['q'])
})
