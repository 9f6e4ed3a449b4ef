/*
 * Runs small scripts over three day bars and compares their outputs bar by bar, with null for a
 * missing value. The host is played by run(), which records each request and holds back its answer
 * until the test calls reply(), so a test can look at the state before and after the data arrives.
 * Without an answer function there is no host at all. Names added by a host live in registries
 * shared by the tests and are cleared after each one.
 */
import { afterEach, expect, test } from 'vitest'
import { BarSeries } from '../../data/barSeries'
import type { PriceBar } from '../../types/bars'
import { customFunctions, customVariables } from '../script/customNames'
import { ScriptIndicator } from '../scriptIndicator'
import { readable } from '../testSupport'
import type { DataRequest } from './requests'

/**
 * The closes are 10, 11 and 12 with a volume of 100; the expected numbers below are worked out
 * from these.
 */
const bars = [20240102, 20240103, 20240104].map((Date, i): PriceBar => {
  const Close = 10 + i
  return { Date, Open: Close, High: Close + 1, Low: Close - 1, Close, Vol: 100 }
})
const series = new BarSeries(bars)

/** Runs a script with a host that answers every request, at once or when it is told to. */
function run(script: string, answer?: (request: DataRequest) => unknown, Period = 0) {
  const requests: DataRequest[] = []
  const waiting: (() => void)[] = []
  const indicator = new ScriptIndicator('X', script, [{ Name: 'N', Value: 7 }])
  let late = 0
  const chart = {
    Symbol: '600000.sh',
    Name: '浦发银行',
    Period,
    NetworkFilter(request: DataRequest, reply: (data: unknown) => void) {
      requests.push(request)
      // The answer is made when it is released, not when the request comes in. The chart has no
      // HttpRequest, so nothing else can reply.
      waiting.push(() => reply(answer!(request)))
    },
  }
  const execute = () =>
    indicator.ExecuteScript(
      series,
      answer ? chart : { ...chart, NetworkFilter: undefined },
      () => late++,
    )
  // The first run happens here, so its requests are already waiting when a test gets the result.
  execute()
  const values = () => indicator.OutVar.map((output) => readable(output.values, 3))
  return {
    indicator,
    requests,
    execute,
    values,
    // A function, because the count still changes after run() has returned.
    lateResults: () => late,
    // Answers the oldest request first, and does nothing when none is waiting.
    reply: () => waiting.shift()?.(),
  }
}

const financeReply = (rows: object[]) => () => ({ stock: [{ stockday: rows }] })

test('without a host an indicator that needs more than the bars is empty, without an error', () => {
  const { indicator } = run('X:FINANCE(100)')
  expect(indicator).toMatchObject({ OutVar: [], Error: null })
})

test('data from outside is asked for once, and its arrival is told', () => {
  const rows = [
    { date: 20231231, shareholder: { count: 500 } },
    { date: 20240104, shareholder: { count: 600 } },
  ]
  const { requests, execute, reply, values, lateResults } = run(
    'X:FINANCE(100)',
    financeReply(rows),
  )
  // A second run while the answer is still out must not ask again.
  execute()
  expect(requests).toHaveLength(1)
  expect(requests[0]).toMatchObject({ Request: { Data: { symbol: ['600000.sh'] } } })
  reply()
  expect(lateResults()).toBe(1)
  // A value holds from its date until the next one: 500 of 31 December covers the first two bars,
  // 600 starts on 4 January.
  expect(values()).toEqual([[500, 500, 600]])
  execute()
  expect(requests).toHaveLength(1)
  expect(values()).toEqual([[500, 500, 600]])
})

// EXCHANGE sets the volume of 100 against a capital of 1000 and gives 10, with null before the
// row's date; a capital of 0 gives 1. FINANCE(41) is 5 times the closes 10, 11 and 12. FINANCE(33)
// doubles the 1 earned by the end of June to a full year, and a missing field gives null.
test.each<[string, object[], (number | null)[]]>([
  ['CAPITAL', [{ date: 1, capital: { a: 12345 } }], [123, 123, 123]],
  ['EXCHANGE', [{ date: 20240103, capital: { a: 1000 } }], [null, 10, 10]],
  ['EXCHANGE', [{ date: 1, capital: { a: 0 } }], [1, 1, 1]],
  ['FINANCE(41)', [{ date: 1, capital: { total: 5 } }], [50, 55, 60]],
  ['FINANCE(33)', [{ date: 20230630, finance: { persearning: 1 } }], [2, 2, 2]],
  ['FINANCE(38)', [{ date: 20230630, finance: {} }], [null, null, null]],
])('%s of %j', (name, rows, expected) => {
  const { reply, values } = run(`X:${name}+0`, financeReply(rows))
  reply()
  expect(values()).toEqual([expected])
})

test('a dividend counts for a year, against the market value of the day', () => {
  const rows = [{ date: 20230103, capital: { total: 100 }, execdividend: { quarter4: 22 } }]
  const { requests, reply, values } = run('X:FINANCE(45)', financeReply(rows))
  reply()
  // Two replies are needed, as the dividend also waits for the market value.
  reply()
  expect(requests).toHaveLength(2)
  // 22 against 100 × 10 is 2.2 percent, and against 100 × 11 it is 2. On 4 January the dividend of
  // 3 January 2023 is more than a year old and counts as 0.
  expect(values()).toEqual([[2.2, 2, 0]])
})

test('other series come as dated values under their own arguments', () => {
  const { reply, values, requests } = run(
    "X:UPCOUNT('A')-UPCOUNT(N)+ADVANCE",
    ({ Args, FunctionName }) => ({
      data: [
        {
          Date: 20240102,
          Value: FunctionName === 'ADVANCE' ? 100 : (Args as string[])[0] === 'A' ? 5 : 2,
        },
      ],
    }),
  )
  for (let i = 0; i < 3; i++) reply()
  expect(requests.map(({ Args }) => Args)).toEqual([['A'], [7], []])
  // 5 - 2 + 100 on the first bar, carried on to the other two.
  expect(values()).toEqual([[103, 103, 103]])
})

// These run without a host. Adding 0*C spreads a single number over the bars. All three days lie
// in one week, so its close is 12 throughout; day bars can't supply five-minute ones, hence null.
test.each([
  ["CLOSE('600000.SH')-C", [0, 0, 0]],
  ["CODELIKE('60')+NAMELIKE('银行')+0*C", [1, 1, 1]],
  ['REFDATE(C,20240103)+0*C', [11, 11, 11]],
  ['REFDATE(C,20240106)+0*C', [null, null, null]],
  ['TOTALBARSCOUNT()+0*C', [3, 3, 3]],
  ["STKINDI('','MA.MA2',9,2)", [null, 10.5, 11.5]],
  ["COVER_C('WEEK',0)", [12, 12, 12]],
  ["COVER_O('DAY',1)", [null, 10, 11]],
  ["COVER_C('MIN5',0)+0*C", [null, null, null]],
])('%s reads what the chart has', (call, expected) => {
  const { values, indicator } = run(`X:${call}`)
  expect(indicator.Error).toBeNull()
  expect(values()).toEqual([expected])
})

test('minute bars get the day and the hour that contain them', () => {
  const minutes = [1030, 1031, 1130].map((Time, i): PriceBar => ({
    Date: 20240102,
    Time,
    Close: i,
  }))
  const indicator = new ScriptIndicator('X', "X:COVER_C('MIN60',0)", [])
  indicator.ExecuteScript(new BarSeries(minutes, { Period: 4 }), { Period: 4 })
  // 10:30 closes its hour with the value 0. 10:31 and 11:30 share the next hour, whose last close
  // is 2.
  expect(readable(indicator.OutVar[0]!.values, 3)).toEqual([0, 2, 2])
})

afterEach(() => {
  customFunctions.clear()
  customVariables.clear()
})

test('a host adds names of its own, which may need time or fail', () => {
  let finish = () => {}
  customVariables.set('LIKES', { Read: ({ KData }) => Float64Array.from(KData, (_bar, i) => i) })
  // Download keeps Success for later, so the script has no output until finish() is called.
  customFunctions.set('SCALE', {
    Download: ({ Args, Success }) => {
      expect(Args).toEqual([7])
      finish = Success
    },
    Invoke: ({ Args }) => Number(Args[0]) * 2,
  })
  const { values, lateResults } = run('X:LIKES*SCALE(N)')
  expect(values()).toEqual([])
  finish()
  expect(lateResults()).toBe(1)
  // N is 7, so SCALE gives 14, multiplied by the bar indexes 0, 1 and 2.
  expect(values()).toEqual([[0, 14, 28]])

  customFunctions.set('BROKEN', { Invoke: ({ ThrowError }) => ThrowError('out of range') })
  expect(run('A:C;\nX:BROKEN()').indicator.Error).toMatchObject({
    message: 'out of range',
    position: { Line: 2 },
  })
})

test('days since the listing are counted by the calendar', () => {
  const script = run('X:FINANCE(42);', () => ({ stock: [{ company: { releasedate: 20231230 } }] }))
  script.reply()
  // From 30 December to 2 January is 3 days. Subtracting the plain numbers 20231230 and 20240102
  // would give 8872.
  expect(script.values()).toEqual([[3, 4, 5]])
})
