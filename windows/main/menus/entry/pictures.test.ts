/*
 * Checks which menu images count as addresses of pictures, and which of those are handed to the
 * tool that keeps them on this computer. The fake tool answers "kept" with the name it got, so the
 * result shows both the choice and the name.
 */
import { expect, test, vi } from 'vitest'

vi.mock('@/app_shell/zuf', () => ({
  zuf: fakeZuf({
    api: { tool: { getSaveIcon: async (_: string, name: string) => `kept ${name}` } },
  }),
}))

const { isOwnPicture, pictureAddress } = await import('./pictures')

test.each([
  ['http://site/icons?name=board.png', 'kept board.png'],
  ['https://site/icons?fileName=board.png=2', 'kept board.png'],
  ['http://site/icons?name=', 'http://site/icons?name='],
  ['http://site/icons?name=..', 'http://site/icons?name=..'],
  ['http://site/icons?name=../a.png', 'http://site/icons?name=../a.png'],
  ['http://site/icons?name=a\\b.png', 'http://site/icons?name=a\\b.png'],
])('only a plain file name is kept: %s', async (address, shown) => {
  // An address with an unusable name is still a picture; it is shown from where it lies and not
  // kept.
  expect(isOwnPicture(address)).toBe(true)
  expect(await pictureAddress(address)).toBe(shown)
})

// The name must be the first parameter of a query: the second address has no query, and the third
// begins with `size`.
test.each(['hangqing', 'http://site/name=a.png', 'http://site/icons?size=2&name=a.png', ''])(
  'a symbol, not a picture: %s',
  (image) => expect(isOwnPicture(image)).toBe(false),
)
