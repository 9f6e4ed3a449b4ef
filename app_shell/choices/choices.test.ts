/*
 * Runs the modules for chart settings, menu states and overlays against a plain object in place of
 * the page storage, so that what one call writes the next one reads. `set` is a spy, which lets
 * the menu tests count writes. The modules are imported after `data` and `set` exist, because the
 * mock factory reads `set`. Timers are faked since menu states are written after a delay, and each
 * test starts with an empty record.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'

const data: Record<string, unknown> = {}
const set = vi.fn((key: string, value: unknown) => void (data[key] = value))
vi.mock('../storage/pageStorage', () => ({ storage: { get: (key: string) => data[key], set } }))

const { getChartGlobalAttr, setChartGlobalAttr } = await import('./chartSettings')
const { rightMenusInit, rightMenusUpdate } = await import('./menuStates')
const { getOverlaySymbolDataStorage, OverlayOperation, setOverlaySymbolDataStorage } =
  await import('./overlays')

beforeEach(() => {
  vi.useFakeTimers()
  set.mockClear()
  // Emptied in place, because the mocked `get` and `set` hold on to this very object.
  for (const key of Object.keys(data)) delete data[key]
})
afterEach(() => vi.useRealTimers())

it('keeps the choices of all charts, one by one or together', () => {
  expect(getChartGlobalAttr()).toBeUndefined()
  setChartGlobalAttr('klineRight', 2)
  setChartGlobalAttr('drawType', 1)
  expect(getChartGlobalAttr('klineRight')).toBe(2)
  expect(getChartGlobalAttr()).toEqual({ klineRight: 2, drawType: 1 })
})

it('keeps overlaid securities by chart', () => {
  type Operation = Parameters<typeof setOverlaySymbolDataStorage>[1]
  const change = (operation: Operation, symbol: string, lineType: string, Symbol = '') =>
    setOverlaySymbolDataStorage('klineOverlaySymbol', operation, symbol, lineType, { Symbol })
  const kept = (symbol: string, lineType: string) =>
    getOverlaySymbolDataStorage('klineOverlaySymbol', symbol, lineType)?.map((one) => one.Symbol)

  for (const symbol of ['a', 'b']) {
    for (const lineType of ['trend', 'kline']) {
      change(OverlayOperation.Add, symbol, lineType, 'x')
      change(OverlayOperation.Add, symbol, lineType, 'y')
    }
  }
  // Only the list `a.kline` loses x; `a.trend` is a list of its own and keeps both.
  change(OverlayOperation.Remove, 'a', 'kline', 'x')
  expect([kept('a', 'kline'), kept('a', 'trend')]).toEqual([['y'], ['x', 'y']])
  // Clearing a security drops its trend and kline lists together, so the line type is left empty
  // and plays no part.
  change(OverlayOperation.ClearSecurity, 'a', '')
  expect([kept('a', 'kline'), kept('a', 'trend'), kept('b', 'trend')]).toEqual([
    undefined,
    undefined,
    ['x', 'y'],
  ])
})

describe('context menus', () => {
  const callback = () => 'called'
  // Builds new objects with each call, since updates change the menu they are given.
  const menu = (name = 'menu') => ({
    name,
    menus: [
      [
        {
          id: '1',
          isRadio: true,
          children: [
            { id: '1-1', splitType: 1, checked: true, callback },
            { id: '1-2', splitType: 2, checked: false, callback },
            { id: '1-3', checked: true },
          ],
        },
      ],
      [{ id: '5', checked: true }],
    ],
  })

  it('come back as they were left, with their actions', () => {
    const config = menu()
    expect(rightMenusInit(config, ['1', '5'])).toEqual([])
    // Item 1 has no `checked` of its own, so the value goes on to its children: 1-1 is unchecked
    // and 1-2 checked. 1-3 has no `splitType` and stays checked, but a radio item answers with its
    // first checked child, 1-2.
    rightMenusUpdate(config, '1', 'splitType', 2)
    rightMenusUpdate(config, '5', 'checked', false)
    vi.runAllTimers()
    // The round trip through JSON drops the callbacks, so the one expected below can only come
    // from the new menu.
    data.menu = JSON.parse(JSON.stringify(data.menu))
    // No item has the id 9, and it adds nothing to the answer, not even a null.
    expect(rightMenusInit(menu(), ['1', '9', '5'])).toEqual([
      { id: '1-2', splitType: 2, checked: true, callback },
      { id: '5', checked: false },
    ])
  })

  it('are written once a burst, each for itself', () => {
    const [first, second] = [menu('first'), menu('second')]
    // The second change to `first` restarts its timer and leaves that of `second` alone: three
    // changes, two writes. `first` is then written last, hence the sorting below.
    for (const config of [first, second, first]) rightMenusUpdate(config, '1-2', 'show', false)
    vi.runAllTimers()
    expect(set.mock.calls.map(([name]) => name).toSorted()).toEqual(['first', 'second'])
    expect(first.menus[0]![0]).toMatchObject({ children: [{}, { show: false }, {}] })
  })
})
