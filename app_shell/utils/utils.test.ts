// @vitest-environment happy-dom
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { getMouseDirection, getNodeOffsetTop, MouseSide } from './geometry'
import { hasNewMenuIds, setIndex } from './lists'
import { arraytoTwoDimension, deepClone, isEqual } from './objects'
import { debounce, throttle } from './timing'
import { regEmail, regPassword, regPhone, regTelephone } from './validators'

describe('limits on calls', () => {
  beforeEach(() => vi.useFakeTimers())
  afterEach(() => vi.useRealTimers())

  /** Calls at some moments, and tells when the function ran and with what. */
  function runsOf(wrap: (run: (name: string) => void) => (name: string) => void, calls: number[]) {
    const start = Date.now()
    const runs: [number, string][] = []
    const call = wrap((name) => runs.push([Date.now() - start, name]))
    for (const moment of calls) setTimeout(() => call(`call at ${moment}`), moment)
    vi.runAllTimers()
    return runs
  }

  it('keep the first call of a burst, or the last one', () => {
    expect(runsOf((run) => throttle(run, 300), [0, 100, 250, 400])).toEqual([
      [300, 'call at 0'],
      [700, 'call at 400'],
    ])
    expect(runsOf((run) => debounce(run, 100), [0, 50, 120])).toEqual([[220, 'call at 120']])
  })

  it('go on after a failure', () => {
    const run = vi.fn(() => {
      throw new Error('once')
    })
    const call = throttle(run, 10)
    call()
    expect(() => vi.advanceTimersByTime(10)).toThrow('once')
    call()
    expect(() => vi.advanceTimersByTime(10)).toThrow('once')
  })
})

describe('objects', () => {
  it('are copied at every level', () => {
    const original = { list: [{ a: 1 }], nothing: null }
    const copy = deepClone(original)
    expect(copy).toEqual(original)
    expect(copy.list[0]).not.toBe(original.list[0])
    expect(deepClone(0)).toBeUndefined()
  })

  it.each([
    [{ a: [1, { b: 2 }] }, { a: [1, { b: 2 }] }, true],
    [{ a: 1 }, { a: 1, b: 2 }, false],
    [[1, 2], { 0: 1, 1: 2 }, true],
    [1, '1', false],
  ])('%j and %j', (a, b, areEqual) => {
    expect(isEqual(a, b)).toBe(areEqual)
  })

  it('are cut into chunks in place', () => {
    const list = [1, 2, 3, 4, 5]
    expect(arraytoTwoDimension(list, 2)).toBe(list)
    expect(list).toEqual([[1, 2], [3, 4], [5]])
    expect(arraytoTwoDimension([], 3)).toEqual([])
  })
})

it.each([
  [regPhone, ['13800000000'], ['12800000000', '138000000001']],
  [regEmail, ['a.b-c@x.com.cn', 'name@example.org'], ['a b@x.cn', 'a@x', '@x.cn', 'a@x..cn']],
  [regTelephone, ['', '010-12345678'], ['010-1234 5678', 'abc']],
  [regPassword, ['Abcdefgh12'], ['abcdefgh12', 'Ab1', 'Abcdefghijklmnop123']],
])('checks what was typed, case %#', (test, good, bad) => {
  expect(good.filter((text) => !test(text))).toEqual([])
  expect(bad.filter((text) => test(text))).toEqual([])
})

it.each([
  [0, 'up', 1, 10, 0],
  [9, 'down', 1, 10, 10],
  [10, 'down', 1, 10, 10],
  [3, 'down', 5, 0, 0],
  [3, 'left', 5, 10, 3],
])('moves from %d %s by %d within %d to %d', (index, direction, step, max, result) => {
  expect(setIndex(index, direction, step, max)).toBe(result)
})

it('notices menus that the user has not seen', () => {
  expect(hasNewMenuIds(['a', 'b'], 'a, b')).toBe(false)
  expect(hasNewMenuIds(['a', ' '], 'b')).toBe(true)
  expect(hasNewMenuIds('a', '')).toBe(false)
})

describe('elements', () => {
  it.each([
    ['above', 100, 5, MouseSide.Top],
    ['to the right', 195, 50, MouseSide.Right],
    ['below', 100, 95, MouseSide.Bottom],
    ['to the left', 5, 50, MouseSide.Left],
  ])('are left %s', (_, clientX, clientY, side) => {
    const target = document.createElement('div')
    target.getBoundingClientRect = () => new DOMRect(0, 0, 200, 100)
    expect(getMouseDirection({ target, clientX, clientY })).toBe(side)
  })

  it('know their distance from the top of the page', () => {
    const elementAt = (offsetTop: number, offsetParent: HTMLElement | null) =>
      Object.defineProperties(document.createElement('div'), {
        offsetTop: { value: offsetTop },
        offsetParent: { value: offsetParent },
      })
    expect(getNodeOffsetTop(elementAt(5, elementAt(10, elementAt(1, null))))).toBe(16)
  })
})
