import { describe, expect, test } from 'vitest'
import { ScriptIndicator } from '../scriptIndicator'
import { readable, runScript, seriesOf } from '../testSupport'

type Values = (number | null)[]
const _ = null

/** The function, X (as CLOSE), a second column (as VOL), the result. */
const cases: [string, Values, Values, Values][] = [
  ['MA(C,3)', [1, 2, 3, 4, 5], [], [_, _, 2, 3, 4]],
  ['MA(C,3)', [_, _, _, _, 3, 6, 9, 12], [], [_, _, _, _, _, _, 6, 9]],
  ['MA(C,0)', [1, 2, 3], [], [_, _, _]],
  ['EMA(C,3)', [_, 4, 8, _, 0], [], [_, 4, 6, 6, 3]],
  ['SMA(C,3,1)', [3, 6, 9], [], [3, 4, 5.666667]],
  ['EXPMA(C,3)', [9, 9, 9, 1, 5, 5], [], [_, _, _, 1, 3, 4]],
  ['EXPMA(C,3)', [1, 2, 3], [], [_, _, _]],
  ['WMA(C,3)', [1, 2, 3, 4], [], [_, _, 2.333333, 3.333333]],
  ['DMA(C,V)', [_, 4, 8, 8, 8], [1, 1, 0.5, _, 0.5], [_, 4, 6, _, 4]],
  ['SUM(C,0)', [_, 1, 2, _, 3], [], [_, 1, 3, 3, 6]],
  ['SUM(C,2)', [1, 2, 3, 4], [], [_, 3, 5, 7]],
  ['STD(C,3)', [2, 4, 6, 6, 6], [], [_, _, 2, 1.154701, 0]],
  ['STD(C,3)', [1, _, 2, 4, 6], [], [_, _, _, _, 2]],
  ['HHV(C,3)', [5, 1, 2, 3, 1, 0], [], [_, _, 5, 3, 3, 3]],
  ['LLV(C,2)', [5, 1, 2, 3, 1, 0], [], [_, 1, 1, 2, 1, 0]],
  ['HHV(C,0)', [2, 1, 3, 2], [], [2, 2, 3, 3]],
  ['REF(C,2)', [1, 2, 3], [], [_, _, 1]],
  ['ABS(C)', [-1.5, _, 2], [], [1.5, _, 2]],
  ['COUNT(C,2)', [1, 0, 3, _, 5], [], [_, 1, 1, 1, 1]],
  ['COUNT(C,6)', [1, 0, 3, _, 5], [], [_, _, _, _, _]],
  ['COUNT(C,0)', [1, 1], [], [0, 0]],
  ['CROSS(C,V)', [1, 2, 3, 2], [2, 2, 2, 2], [_, 0, 0, 0]],
  ['CROSS(C,V)', [1, 1, 3], [2, 2, 2], [_, 0, 1]],
  ['CROSS(C,V)', [_, 1, 3], [_, 2, 2], [_, _, 1]],
  ['IF(C>2,V,0)', [1, 2, 3, _], [7, 8, 9, 9], [0, 0, 9, 0]],
  ['IFN(C,1,2)', [0, 1, _], [], [1, 2, 1]],
  ['NOT(C)', [0, 3, _], [], [1, 0, _]],
  ['REVERSE(C)', [_, 3, -2], [], [_, -3, 2]],
  ['SUMBARS(C,V)', [1, 2, 3, 4], [1, 3, 4, 100], [1, 2, 2, 2]],
  ['SUMBARS(C,V)', [1, 2], [0, 9], [0, 0]],
  ['SUMBARS(C,100)', [1, 2], [], [_, _]],
  ['BARSCOUNT(C)', [_, 4, _, 5], [], [0, 0, 1, 2]],
  ['BARSLAST(C)', [0, 1, 0, 0, 2], [], [_, 0, 1, 2, 0]],
  ['BARSSINCE(C)', [0, 1, 0, 1], [], [_, _, 1, 2]],
  ['BARSSINCEN(C,3)', [1, 1, 1, 1], [], [_, 1, 2, 2]],
  ['FILTER(C,2)', [1, 1, 1, 1, 1], [], [1, 0, 0, 1, 0]],
  ['EVERY(C,2)', [1, 1, 1, 0, 1], [], [0, 1, 1, 0, 0]],
  ['UPNDAY(C,2)', [1, 2, 3, 4, 4, 5], [], [0, 0, 1, 1, 0, 0]],
  ['DOWNNDAY(C,2)', [5, 4, 3, _, 2, 1], [], [0, 0, 1, 0, 0, 0]],
  ['BACKSET(C,2)', [0, 0, 0, 1, 0], [], [0, 0, 1, 1, 0]],
  ['BACKSET(C,10)', [0, 0, 0, 1, 0], [], [1, 1, 1, 1, 0]],
  ['BETWEEN(C,V,2)', [1, 2, 3], [0, 4, 3], [1, 1, 1]],
  ['BETWEEN(C,V,2)', [1, 5, 3], [_, 4, 3], [0, 0, 1]],
  ['C/V', [4, 4, _], [2, 0, 1], [2, _, _]],
  ['C/V', [0, 0], [0, 0], [0, 0]],
  ['C>V', [1, 2, _], [0, 2, 1], [1, 0, _]],
]

describe('script functions', () => {
  test.each(cases)('%s of %j and %j', (call, Close, Vol, expected) => {
    expect(runScript(`X:${call}`, seriesOf({ Close, Vol })).X).toEqual(expected)
  })

  /** After a live tick only the end is computed again; it has to come to the same. */
  test.each([...new Set(cases.map(([call]) => call))])('%s goes on from its last run', (call) => {
    const at = (i: number) => ({ Date: i, Close: [3, 7, 0, 5, 9, 4, 8][i % 7]!, Vol: (i * 5) % 4 })
    const live = seriesOf({ Close: [1], Vol: [1] })
    live.Append(Array.from({ length: 20 }, (_unused, i) => at(i)))
    const script = `X:${call}+0;Y:MA(X,2)`
    const run = liveRun(script, live)
    for (let i = 20; i < 40; i++) {
      live.Append([{ Date: i, Close: 6, Vol: 2 }])
      live.ReplaceLast(at(i))
      expect(run()).toEqual(runScript(script, live))
    }
  })
})

function liveRun(script: string, series: ReturnType<typeof seriesOf>) {
  const indicator = new ScriptIndicator('LIVE', script, [])
  const run = () => {
    indicator.ExecuteScript(series, { Symbol: '600000.XSHG', Period: 0 })
    return Object.fromEntries(
      indicator.OutVar.map(({ Name, values }) => [Name, readable(values, series.length)]),
    )
  }
  run()
  return run
}
