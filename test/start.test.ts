/*
 * Starts one terminal and checks that its four windows are numbered in the order of their names,
 * with the first alone in sight.
 */
import { afterAll, beforeAll, expect, it } from 'vitest'
import { startTerminal, type Terminal } from './support/terminal'

let terminal: Terminal
beforeAll(async () => (terminal = await startTerminal()))
afterAll(() => terminal.stop())

it('opens the four start windows in order and shows only the first', async () => {
  const names = ['index', 'newWindow', 'imWindow', 'messageNotifyWindow'] as const
  const pages = await Promise.all(names.map(terminal.page))
  const states = pages.map((page) =>
    page.evaluate(async () => {
      // Each page asks about itself by its own number; without a handle the visibility is neither
      // true nor false, and the comparison fails.
      const handle = await zuf.api.platform.getWindowById(zuf.id)
      return [zuf.id, await handle?.isVisible()]
    }),
  )
  expect(await Promise.all(states)).toEqual([
    [1, true],
    [2, false],
    [3, false],
    [4, false],
  ])
})
