/*
 * Checks the indicator tables by running their scripts on small bar series. One test compares
 * outputs with values worked out by hand, one looks for a number at the last bar under default
 * parameters, and one makes sure that prepending older minutes moves no running sum. The last
 * covers lookup: a chart's parameters, keys against names, and added definitions.
 */
import { expect, test } from 'vitest'
import { BarSeries } from '../../data/barSeries'
import { IndexScript } from '../indexScript'
import { compileScript } from '../script/compile'
import { runScript, seriesOf } from '../testSupport'
import { readArguments } from './define'

const series = seriesOf({
  Open: [10, 10, 12, 11, 12],
  High: [11, 12, 13, 12, 14],
  Low: [9, 10, 11, 10, 12],
  Close: [10, 12, 11, 12, 14],
  Vol: [100, 200, 100, 300, 200],
  Position: [7, 8, 9, 8, 7],
})
/**
 * Marks a bar without a value. KDJ with N 3 has none for two bars; the third gives (11 - 9) / (13
 * - 9) * 100 = 50.
 */
const _ = null

/** Computed by hand from the five bars above. */
const cases: [string, string, Record<string, (number | null)[]>][] = [
  [
    'MACD',
    'SHORT 1, LONG 3, MID 3',
    {
      DIF: [0, 1, 0, 0.5, 1.25],
      DEA: [0, 0.5, 0.25, 0.375, 0.8125],
      MACD: [0, 1, -0.5, 0.25, 0.875],
    },
  ],
  [
    'KDJ',
    'N 3, M1 2, M2 2',
    {
      K: [_, _, 50, 58.333333, 79.166667],
      D: [_, _, 50, 54.166667, 66.666667],
      J: [_, _, 50, 66.666667, 104.166667],
    },
  ],
  ['RSI', 'N1 2, N2 2, N3 2', { RSI1: [_, 100, 66.666667, 80, 92.307692] }],
  ['WR', 'N 3, N1 1', { WR1: [_, _, 50, 33.333333, 0], WR2: [50, 0, 100, 0, 0] }],
  ['BIAS', 'N1 2, N2 2, N3 2', { BIAS1: [_, 9.090909, -4.347826, 4.347826, 7.692308] }],
  ['ASI', 'N1 2', { ASI: [_, 32, 34.285714, 40.685714, 70.803361] }],
  ['VR', 'N 2, M 1', { VR: [_, _, 200, 300, _] }],
  ['DPO', 'N 2, M 1', { DPO: [_, _, _, 1, 2.5] }],
  [
    'TRIX',
    'N 1, M 2',
    { TRIX: [_, 20, -8.333333, 9.090909, 16.666667], TRMA: [_, _, 5.833333, 0.378788, 12.878788] },
  ],
  ['DMA', 'N1 1, N2 2, M 2', { DIF: [_, 1, -0.5, 0.5, 1], DIFMA: [_, _, 0.25, 0, 0.75] }],
  ['BBI', 'M1 1, M2 2, M3 1, M4 2', { BBI: [_, 11.5, 11.25, 11.75, 13.5] }],
  [
    'ENE',
    'N 2, M1 10, M2 10',
    { UPPER: [_, 12.1, 12.65, 12.65, 14.3], ENE: [_, 11, 11.5, 11.5, 13] },
  ],
  ['EXPMA', 'M1 1, M2 3', { EXP1: [10, 12, 11, 12, 14], EXP2: [10, 11, 11, 11.5, 12.75] }],
  ['CJL2', '', { 持仓量: [7, 8, 9, 8, 7] }],
  ['BOLL', 'N 2, M 2', { UPPER: [_, 13.828427, 12.914214, 12.914214, 15.828427] }],
  ['SAR', 'P 2, STEP 2, MAXP 20', { SAR1: [_, 9, 9.06, 9.2176, 9.368896] }],
  ['MA5', 'M1 1, M2 2, M3 3, M4 4, M5 5', { MA1: [10, 12, 11, 12, 14], MA5: [_, _, _, _, 11.8] }],
  ['VOL', 'MAVOL5 2, MAVOL10 1', { MAVOL5: [_, 150, 150, 200, 250] }],
]

test.each(cases)('%s with %s', (key, args, expected) => {
  const definition = new IndexScript().Get(key)!
  // The arguments of the case are used here, not those of the definition. Outputs that a case
  // leaves out may have any value, which is why RSI can list RSI1 alone.
  expect(runScript(definition.Script, series, readArguments(args))).toMatchObject(expected)
})

test('every indicator that needs only the bars gives values at its own parameters', () => {
  // MA120 in MA6 needs 120 bars before its first value, so a much shorter series would fail at the
  // last bar.
  const Close = Array.from({ length: 200 }, (_unused, i) => 10 + Math.sin(i / 5))
  const long = seriesOf({
    Close,
    Open: Close.map((price) => price - 0.1),
    High: Close.map((price) => price + 0.2),
    Low: Close.map((price) => price - 0.2),
    Vol: Close.map((price) => price * 100),
    Amount: Close.map((price) => price * 1000),
    Position: Close.map((price) => price * 10),
    turnoverRatio: Close,
  })
  // Matched against the script, not the key. Each script in the market table contains one of these
  // words, and a new one that needs other data has to be covered here as well.
  const needsMore = /MARGIN|UPCOUNT|HK2SHSZ|FINANCE|VOLR|ADVANCE/
  for (const [key, make] of new IndexScript().DataMap) {
    const { Script, Args } = make()
    if (needsMore.test(Script)) continue
    for (const [output, values] of Object.entries(runScript(Script, long, Args)))
      expect(values.at(-1), `${key} ${output}`).toEqual(expect.any(Number))
  }
})

/** Nobody loads all minutes: more of them come as the user goes back. */
test('older minutes leave the level of every sum over all bars as it is', () => {
  const at = (i: number) => 10 + Math.sin(i * 7)
  const minutes = Array.from({ length: 90 }, (_unused, i) => ({
    Date: Math.floor(i / 30),
    Time: i % 30,
    Open: at(i - 1),
    High: at(i) + 1,
    Low: at(i) - 1,
    Close: at(i),
    Vol: 100 + (i % 7),
  }))
  // The expected list at the end has four entries, so another script that sums over all bars needs
  // its own value there.
  const sums = [...new IndexScript().DataMap.values()]
    .map((make) => make())
    .filter(({ Script }) => compileScript(Script).sumsAll && !Script.includes('ADVANCE'))
  // Of the 50 bars loaded first, the last 49 are compared. The very first is left out, as it has
  // no earlier close until older bars arrive.
  const levels = (bars: BarSeries) =>
    sums.map(({ Script, Args }) => Object.values(runScript(Script, bars, Args))[0]!.slice(-49))
  // Minute 40 is Time 10 of day 1, so the older minutes both complete that day and add day 0.
  const bars = new BarSeries(minutes.slice(40), { DataType: 1 })
  // Has to be taken before Prepend, which changes this same series.
  const before = levels(bars)
  bars.Prepend(minutes.slice(0, 40))
  expect(levels(bars)).toEqual(before)
  // Entry 18 is minute 41 + 18 = 59, the last one of day 1. Equal levels before and after would
  // not show where the sums rest; this pins them at that minute.
  expect(before.map((values) => values[18])).toEqual([0, 100, 0, 0])
})

test("a chart's own parameters replace all defaults, and a custom definition comes first", () => {
  const table = new IndexScript()
  const Arguments = [{ Name: 'N', Value: 30 }]
  const LineStyleTable = new Map([['BOLL', { Color: 'red' }]])
  const chart = {
    CustomIndexParamsData: new Map([
      ['BOLL', { Arguments, LineStyleTable }],
      ['OWN', { Arguments, LineStyleTable }],
    ]),
  }
  expect(table.Get('BOLL', chart)).toMatchObject({ Args: Arguments, LineStyleTable })
  // Asked for without the chart, BOLL has its own N and M again: the single argument above must
  // not have been written into the shared definition.
  expect(table.Get('BOLL')!.Args).toHaveLength(2)
  expect(table.Get('MA6')).toMatchObject({ Name: 'MA', ID: 'MA6' })
  // Parameters alone do not make an indicator; without a definition the key is unknown.
  expect(table.Get('OWN')).toBeNull()

  const own = { ...table.Get('MA')!, ID: 'OWN' }
  // A static call, yet the table made before it has to find the new entry.
  IndexScript.AddIndex([own])
  // The very same object comes back, so the chart's parameters for OWN are not merged into an
  // added definition.
  expect(table.Get('OWN', chart)).toBe(own)
})
