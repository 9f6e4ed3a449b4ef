/*
 * Checks which command a key press is answered with, and that the list of keys for users joins and
 * spells them as expected.
 */
import { expect, it, vi } from 'vitest'

vi.mock('../zuf', () => ({ zuf: {} }))
const { answerTo, keyList } = await import('./commands')

/**
 * Offers answers for four commands only, so F2, which the table knows, still yields undefined
 * below, as does a plain "r", which it lacks.
 */
const press = (key: string, held: Partial<KeyboardEvent> = {}) =>
  answerTo(
    { key, ctrlKey: false, metaKey: false, shiftKey: false, ...held },
    { sectors: 'sectors', toTop: 'top', mainIndicators: 'indicators', deals: 'deals' },
  )

it.each([
  ['F1', {}, 'deals'],
  ['R', { ctrlKey: true }, 'sectors'],
  ['r', { metaKey: true }, 'sectors'],
  ['r', {}, undefined],
  ['R', { ctrlKey: true, shiftKey: true }, undefined],
  ['Home', { shiftKey: true }, 'top'],
  ['Home', {}, undefined],
  ['Tab', {}, 'indicators'],
  // The way out of a chart for the keyboard.
  ['Tab', { shiftKey: true }, undefined],
  ['F2', {}, undefined],
])('answers %s with %o', (key, held, answer) => expect(press(key, held)).toBe(answer))

it('tells users of each key once', () => {
  const list = keyList()
  expect(list).toContainEqual({ caption: '切换分时 / K线', keys: 'F5 / Enter' })
  expect(list).toContainEqual({ caption: '前复权 / 后复权', keys: 'Ctrl+V / Ctrl+B' })
  expect(list).toContainEqual({ caption: '移动十字光标', keys: '← / →' })
  // A line such as "F5 / Enter" holds several keys; once split, none may occur twice, under one
  // caption or two.
  const keys = list.flatMap((line) => line.keys.split(' / '))
  expect(new Set(keys).size).toBe(keys.length)
})
