/*
 * Drives `stepBack` against pages made of plain objects that answer `executeJavaScript` alone.
 * Source with a `location.replace` call rewrites the address of the last entry; any other source
 * is answered with the history entries and the current index. Going back therefore adds no entry,
 * and the tests check which address each step gives, with undefined once nothing earlier is left.
 */
import { expect, test } from 'vitest'
import type { WebviewElement } from '@/app_shell/elements/webview'
import { stepBack } from './stepBack'

const LIMIT = 4

/** A page whose history only grows, as it does when addresses are replaced and never travelled back to. */
function openPage(...urls: string[]) {
  let count = 0
  // The key stays with its entry when the address is replaced, so entries can be told apart even
  // with equal addresses.
  const entryOf = (url: string) => ({ key: `key ${++count}`, url })
  const entries = urls.map(entryOf)
  const page = {
    executeJavaScript: async (source: string) => {
      const [, url] = /location\.replace\((.*)\)/.exec(source) ?? []
      if (!url)
        return { entries: entries.map((entry) => ({ ...entry })), current: entries.length - 1 }
      // Entries are handed out as copies above, so this change does not reach an answer given
      // earlier. The address stands in the source as a quoted string, hence the parsing.
      entries.at(-1)!.url = JSON.parse(url) as string
    },
  } as unknown as WebviewElement
  return {
    back: () => stepBack(page),
    go(url: string) {
      // Beyond four entries the oldest is dropped, and the indexes of the others move down by one.
      if (entries.push(entryOf(url)) > LIMIT) entries.shift()
    },
  }
}

test('each step shows what came before, down to the first address', async () => {
  const page = openPage('a', 'b', 'c')
  expect([await page.back(), await page.back(), await page.back()]).toEqual(['b', 'a', undefined])
})

test('from a page that could not be had, back leads to the one before it', async () => {
  const asked: string[] = []
  const page = {
    lastShown: 'a',
    // An empty list of entries leaves `lastShown` as the only address to go back to.
    async executeJavaScript(source: string) {
      asked.push(source)
      return { entries: [] }
    },
  } as unknown as WebviewElement
  expect(await stepBack(page)).toBe('a')
  expect(asked.at(-1)).toBe('void location.replace("a")')
})

test('a page that took the place of an error is not shown twice', async () => {
  const page = openPage('a', 'b', 'b')
  expect([await page.back(), await page.back()]).toEqual(['a', undefined])
})

test('after going on from an earlier address, back leads past what was left behind', async () => {
  const page = openPage('a', 'b', 'c')
  // The step back turns a, b, c into a, b, b; with d added, the next steps have to pass over the
  // doubled b.
  await page.back()
  page.go('d')
  expect([await page.back(), await page.back(), await page.back()]).toEqual(['b', 'a', undefined])
})

test('a full history, which drops its first pages, still leads back page by page', async () => {
  const page = openPage('a', 'b', 'c', 'd')
  // The history becomes a, b, c, c. Adding e and f pushes out a and b, leaving c, c, e, f, so
  // after e and c nothing earlier remains.
  await page.back()
  page.go('e')
  page.go('f')
  expect([await page.back(), await page.back(), await page.back()]).toEqual(['e', 'c', undefined])
})
