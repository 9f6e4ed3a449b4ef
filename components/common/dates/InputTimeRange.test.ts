// @vitest-environment happy-dom
import { mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import InputTimeRange from './InputTimeRange.vue'

// Months count from 0, so today is 31 May 2024. Three months back there is no 31st, hence 20240229
// below.
beforeEach(() => vi.setSystemTime(new Date(2024, 4, 31, 10)))
afterEach(() => vi.useRealTimers())

function show(props: object) {
  // emitted() holds one array of arguments for each event; flat() leaves the ranges themselves, in
  // their order.
  const control = mount(InputTimeRange, { props })
  return { control, ranges: () => control.emitted('changeTimeRange')?.flat() ?? [] }
}

it.each([
  [0, '近3月', 20240229],
  [1, '近6月', 20231130],
  [2, '近1年', 20230531],
  [3, '近3年', 20210531],
  [4, '年初至今', 20240101],
])('reports choice %i, %s, from today whatever was stored', (value, timeRangeName, startDate) => {
  expect(show({ value, startDate: 20200101, endDate: 20200201 }).ranges()).toEqual([
    { timeRangeValue: value, timeRangeName, startDate, endDate: 20240531, hasToday: true },
  ])
})

it("waits for the screen's choice; an own range begins with last year", async () => {
  const { control, ranges } = show({ value: -1 })
  expect(ranges()).toEqual([])
  // Without stored dates the own range runs from 1 January of last year to today.
  await control.setProps({ value: 5 })
  expect(ranges()).toMatchObject([{ customStartDate: 20230101, customEndDate: 20240531 }])
})

// The later date may be today but not 1 June, and neither picker may cross the other's date. An
// undefined range means that nothing is reported.
it.each([
  [0, '2024-02-01', { startDate: 20240201, endDate: 20240301, hasToday: false }],
  [1, '2024-05-31', { startDate: 20240110, customEndDate: 20240531, hasToday: true }],
  [0, '2024-03-02', undefined],
  [0, '', undefined],
  [1, '2024-01-09', undefined],
  [1, '2024-06-01', undefined],
])('picker %i given "%s" reports %o', async (index, text, range) => {
  const { control, ranges } = show({ value: 5, startDate: 20240110, endDate: 20240301 })
  await control.findAll('input')[index]!.setValue(text)
  // The first report comes from mounting with value 5, so only what follows it answers the typed
  // date.
  expect(ranges().slice(1)).toMatchObject(range ? [range] : [])
})
