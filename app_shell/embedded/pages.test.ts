/*
 * Each row pairs an address with its expected form under the skin "Dark": themeType moves to the
 * front of a query, theme turns lower case, and escapes stay as written.
 */
import { expect, it } from 'vitest'
import { setThemeTypeParam } from './pages'

it.each([
  ['b', 'b'],
  ['b#part?', 'b#part?'],
  ['b?theme=Blue&a=1', 'b?themeType=Dark&theme=dark&a=1'],
  ['b?q=A%26B+%2B%23%25&x&themeType=White#part', 'b?themeType=Dark&q=A%26B+%2B%23%25&x#part'],
  ['b?c=1#/news?themeType=White&d=2', 'b?themeType=Dark&c=1#/news?themeType=Dark&d=2'],
  // The second query is that of the address in `to`.
  ['b?to=/c?x=1&themeType=White', 'b?themeType=Dark&to=/c?x=1&themeType=White'],
])('changes nothing but the skin of %s', (address, changed) => {
  expect(setThemeTypeParam(`https://a/${address}`, 'Dark')).toBe(`https://a/${changed}`)
})
