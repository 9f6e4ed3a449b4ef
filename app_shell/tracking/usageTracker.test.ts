/*
 * Checks which events reach a mocked `track` when clicks, hot keys and chart menus are reported.
 * `sent` takes the first argument of every call, so the number and order of events count as well
 * as their members. The mock is emptied before each test.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'

const track = vi.fn()
vi.mock('../zuf', () => ({ zuf: fakeZuf({ api: { sa: { track } } }) }))

const { handleBuryPoint, usageTracker } = await import('./usageTracker')

const sent = () => track.mock.calls.map(([event]) => event as unknown)

beforeEach(() => {
  track.mockReset()
  setActivePinia(createPinia())
})

test('a double click on a table tells also that the security was switched', () => {
  handleBuryPoint({
    eventName: 'doubleclick',
    prefixName: 'hsis',
    tabName: '沪深',
    first_tab_name: 'only one',
    stock_code: '600000.XSHG',
    switching_mode: '板块切换',
  })
  expect(sent()).toEqual([
    { eventName: 'hsis_doubleclick', tab_name: '沪深', stock_code: '600000.XSHG' },
    {
      eventName: 'stockoverview_switch_code',
      stock_code: '600000.XSHG',
      switching_mode: '板块切换',
    },
  ])
})

test.each([
  ['F3', { hotkey_type: 'F3', stock_code: '000001.XSHG' }],
  ['Control+r', { hotkey_type: 'Control + R', stock_code: 'own' }],
  ['Alt+1', { hotkey_type: 'Alt+1', stock_code: 'own' }],
  ['F6', { hotkey_type: 'F6' }],
  ['F10', undefined],
])('the hot key %s is reported as %j', (hotkey_type, properties) => {
  void usageTracker.trackHotkey({ hotkey_type, stock_code: 'own' })
  // The report is not awaited, so the event has to go out before `trackHotkey` first gives up
  // control.
  expect(sent()).toEqual(properties ? [{ eventName: 'hotkey', ...properties }] : [])
})

test('a chart without an event name reports nothing, a price chart its kind', () => {
  const report = { trendOrKline: 'TREND', currentType: -2, stock_name: ' 茅台 ' }
  void usageTracker.trackRightMenuEvent({ ...report, featureType: 9 })
  void usageTracker.trackRightMenuEvent({ ...report, featureType: 1 })
  // An array here has to match in length too: two reports went in, and exactly one event may come
  // out, with the spaces around the name removed.
  expect(sent()).toMatchObject([{ operation_variety: '分时', stock_name: '茅台' }])
})
