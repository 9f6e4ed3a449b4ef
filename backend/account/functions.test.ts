import { expect, it } from 'vitest'
import { menuBars } from './functions'

it('gives each menu entry letters of its own, by which the keyboard finds it', () => {
  const entries = menuBars.flatMap(({ groups }) => groups).flatMap((group) => group.entries)
  const keys = entries.map(({ hotKey }) => hotKey)
  const isShared = (key: string, index: number) => !key || keys.indexOf(key) !== index
  expect(entries.filter(({ hotKey }, index) => isShared(hotKey, index))).toEqual([])
})
