/*
 * Checks the texts, positions and parameter rules behind the dialogs of indicators and the box of
 * events. The bounds are compared with the real scripts of the chart engine, while the page's
 * storage is replaced by a map in memory.
 */
import { expect, test, vi } from 'vitest'
import { IndexScript } from '@/chart_engine'
import { exrightsLine, exrightsPosition } from './exrights'
import {
  labelOf,
  readIndexParams,
  saveIndexParams,
  stylesOf,
  tableKeyOf,
  within,
} from './indexParams'
import { indexParamsThresholdTable as bounds } from './parameterBounds'

/**
 * Mocks are moved above the imports, so the map has to be hoisted too. Its get and set are all
 * that the settings call.
 */
const storage = vi.hoisted(() => new Map<string, unknown>())
vi.mock('@/app_shell/storage/pageStorage', () => ({ storage }))

// Every part but the price of the rights ends in a space, hence the trailing one in some lines. A
// fund's row may stop after its second value, which is shown without the factor of ten.
test.each([
  [[20240620, 0, 0, 0, 0.35], false, '2024-06-20 每十股 红利3.5元 '],
  [[20230512, 0.4, 0.3, 8.5, 0.2], false, '2023-05-12 每十股 送转股4股 红利2元 配3股 配股价8.5元'],
  [[20230512, 1, 0, 0, 0.057], false, '2023-05-12 每十股 送转股10股 红利0.57元 '],
  [[20240115, 0.012], true, '2024-01-15 0.012'],
])('tells the events %j', (row, isFund, line) => {
  expect(exrightsLine(row as never, isFund)).toBe(line)
})

test('near an edge the events open inwards', () => {
  const chart = { width: 800, height: 400 }
  const at = (left: number, top: number) =>
    exrightsPosition({ left, right: left + 10, top, bottom: top + 10 }, chart)
  expect(at(100, 200)).toEqual({ left: '110px', top: '210px' })
  // Both sums just reach the edge, 450 + 350 = 800 and 370 + 30 = 400, and the comparison is
  // strict, so the box is anchored from the opposite sides: 800 - 440 and 400 - 360.
  expect(at(440, 360)).toEqual({ right: '360px', bottom: '40px' })
})

test.each([
  [0, bounds.MA!.M1, 0],
  [0, bounds.MACD!.SHORT, 2],
  [250, bounds.MACD!.SHORT, 200],
  [null, undefined, 1],
  [900, undefined, 500],
])('%s within %j is %i', (value, limits, expected) => {
  expect(within(value, limits)).toBe(expected)
})

test.each(Object.keys(bounds))('the bounds of %s are those of its parameters', (indexType) => {
  const { Args } = new IndexScript().Get(tableKeyOf(indexType))!
  // Comparing arrays makes the order of the names count as well.
  expect(Object.keys(bounds[indexType]!)).toEqual(Args.map(({ Name }) => Name))
})

test('averages are labelled by their number, "MACD" by its name', () => {
  const lines = ['MA5', 'MA', 'MACD'].map((Name) => ({
    Name,
    Color: ' #f00',
    LineWidth: 'LINETHICK2',
  }))
  // The number is the position in the list, not the digits of the name.
  expect(stylesOf(lines).map(({ rename }) => rename)).toEqual(['M1', 'M2', 'MACD'])
  expect(stylesOf(lines)[0]).toMatchObject({ lineWidth: 2, color: '#f00' })
})

test.each([
  ['VOL', ['VOL', 'MAVOL5', 'MAVOL10'], ['VOL', 'MAVOL7', 'MAVOL10']],
  ['MA', ['MA5', 'MA10'], ['M1', 'M2']],
])('the lines of %s follow their lengths', (indexType, names, labels) => {
  // Copies keep the 7 out of the script's own arguments.
  const paramsList = new IndexScript().Get(tableKeyOf(indexType))!.Args.map((each) => ({ ...each }))
  paramsList[0]!.Value = 7
  // An empty width parses to NaN, which falls back to the least width, 1.
  const stylesArgs = stylesOf(names.map((Name) => ({ Name, Color: '', LineWidth: '' })))
  const shown = stylesArgs.map(
    ({ name, rename }) => labelOf(name, { paramsList, stylesArgs }) ?? rename,
  )
  expect(shown).toEqual(labels)
})

test('saving keeps the other indicators, and skips what is damaged', () => {
  const entry = { paramsList: [{ Name: 'N', Value: 7 }], stylesArgs: [] }
  // The first text fails to parse, the second has no entries to list, and the third parses but
  // loses both entries to the check of their shape.
  for (const damaged of ['{', 'null', '{"KDJ":{"paramsList":[null],"stylesArgs":[]},"WR":null}']) {
    storage.set('indexParams', damaged)
    saveIndexParams('indexParams', 'MA', entry)
    saveIndexParams('indexParams', 'RSI', entry)
    expect(readIndexParams('indexParams')).toEqual({ MA6: entry, RSI: entry })
  }
})
