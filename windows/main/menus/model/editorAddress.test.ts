/*
 * Runs editorAddress through its cases: only the first placeholder gives way to the trimmed site,
 * an absolute address stays as it is, and an empty parameter or site leads to the default path.
 */
import { expect, it } from 'vitest'
import { editorAddress } from './editorAddress'

it.each([
  [
    '{$webserver}/a?b={$webserver}',
    ' https://web.example// ',
    'https://web.example/a?b={$webserver}',
  ],
  [' HTTP://other.example/a ', 'https://web.example', 'HTTP://other.example/a'],
  ['/a', 'https://web.example/', 'https://web.example/a'],
  ['a', 'https://web.example', 'https://web.example/a'],
  ['', 'https://web.example/', 'https://web.example/default'],
  ['a', '', '/default'],
])('finds the editor "%s" of the site "%s"', (parameter, site, address) => {
  expect(editorAddress(parameter, site, '/default')).toBe(address)
})
