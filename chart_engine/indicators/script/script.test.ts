/*
 * Runs short scripts over four bars and checks the computed columns, the drawing attributes, the
 * errors and the data jobs. The first cases go through runScript or a ScriptIndicator, so they
 * cover parsing and computing together. The last group only parses with a ScriptSyntaxBuilder and
 * looks at the job list it gathered.
 */
import { describe, expect, test } from 'vitest'
import { IndexScript } from '../indexScript'
import { ScriptIndicator } from '../scriptIndicator'
import { runScript, seriesOf } from '../testSupport'
import { ScriptJobId } from './dataJobs'
import { parseScript } from './parser'
import { ScriptSyntaxBuilder } from './syntaxBuilder'

const series = seriesOf({ Close: [1, 2, 3, 4], Vol: [10, 20, 30, 40], High: [2, 3, 4, 5] })

describe('what a script says', () => {
  // In the expected columns null marks a bar without a value, as with REF(C,1) on the first bar.
  // For `-C+-2*-C` the first bar gives -1 + (-2 * -1) = 1. Once VOL is an output of 20, `VOL+1` is
  // 21 and no longer 11.
  test.each([
    ['arithmetic before comparison before logic', 'X:1+2*3=7 AND 2>1', [1, 1, 1, 1]],
    ['a minus binds to what follows', 'X:-C+-2*-C', [1, 2, 3, 4]],
    ['lines end statements', 'A:=C\nB:=A*2\nX:B-1', [1, 3, 5, 7]],
    ['names may be Chinese', '昨收:=REF(C,1);X:C-昨收', [null, 1, 1, 1]],
    ['comments are skipped', '{last price} X:C // one\n;', [1, 2, 3, 4]],
    ['an output shadows a variable from then on', 'VOL:VOL*2; X:VOL+1', [21, 41, 61, 81]],
  ])('%s', (_name, script, expected) => {
    expect(runScript(script, series).X).toEqual(expected)
  })

  // MA still reads the argument 2, while the later `N+1` reads the output: 1.5 + 1 = 2.5 on the
  // second bar.
  test('an output may have the name of its own argument', () => {
    const { N, M } = runScript('N:MA(C,N);M:N+1', series, [{ Name: 'N', Value: 2 }])
    expect(N).toEqual([null, 1.5, 2.5, 3.5])
    expect(M).toEqual([null, 2.5, 3.5, 4.5])
  })
})

// D is assigned with `:=` and so is no output. The match also checks the length of the array, so
// an extra entry for D would fail.
test('what is drawn, and how', () => {
  const script = `A:C;B:V,VOLSTICK,COLORRED;C1:C*2,LINETHICK3;D:=C;
    E:SAR(2,2,20);F:DRAWBAND(C,V);G:DRAWGBK('red','white',1);H:C-V,COLORSTICK`
  const indicator = new ScriptIndicator('X', script, [])
  indicator.ExecuteScript(series, { Period: 0 })
  expect(indicator.OutVar).toMatchObject([
    { Name: 'A', kind: 'line', Type: 0 },
    { Name: 'B', kind: 'volumeStick', Color: 'red', Type: 1 },
    { Name: 'C1', kind: 'line', LineWidth: 3 },
    { Name: 'E', kind: 'dots' },
    { Name: 'F', kind: 'band', second: expect.any(Float64Array) },
    { Name: 'G', kind: 'background', Colors: ['red', 'white'], ColorAngle: 1 },
    { Name: 'H', kind: 'colorStick' },
  ])
})

// The escape in the fifth case decodes to A, which makes the word AND.
test.each([
  ['X:MA(C,', 'Unexpected token <end>', 1],
  ['A:C;\nB:C D', 'Unexpected token D', 2],
  ['1+2:C', 'Invalid left-hand side in assignment', 1],
  ['X:C#2', 'Unexpected token ILLEGAL', 1],
  ['X:C \\u0041ND V', 'Keyword must not contain escaped characters', 1],
  ['\nX:NOBODY+1', "can't read NOBODY", 2],
  ['X:FINANCE(999)', '不支持FINANCE(999)', 1],
])('%j fails with its reason and line', (script, message, Line) => {
  expect(() => runScript(script, series)).toThrow(
    expect.objectContaining({ message, position: expect.objectContaining({ Line }) }),
  )
})

describe('the data that a script needs', () => {
  // Nothing is computed here, which is why FINANCE(999) yields an empty list instead of the error
  // above.
  const jobsOf = (source: string) => {
    const builder = new ScriptSyntaxBuilder()
    parseScript(source, builder)
    return builder.GetDataJobList()
  }
  const names = (source: string) =>
    jobsOf(source).map(({ ID }) =>
      Object.keys(ScriptJobId)
        .find((name) => ScriptJobId[name as keyof typeof ScriptJobId] === ID)!
        .replace(/^JOB_(DOWNLOAD_)?/, ''),
    )
  const definition = (key: string) => new IndexScript().Get(key)!.Script

  // Two equal UPCOUNT calls stay two jobs, while repeated VOLR and the SF fields of one quarter
  // share a job.
  test.each([
    ['X:MA(CLOSE,5)', ['SYMBOL_DATA']],
    ["X:CLOSE-CLOSE('000001.sz')", ['SYMBOL_DATA', 'OTHER_SYMBOL_DATA']],
    ["X:C('000001.sz')", []],
    ['X:VOLR+VOLR*VOLR', ['VOLR_DATA']],
    ["X:UPCOUNT('A')-UPCOUNT('A')", ['INDEX_INCREASE_DATA', 'INDEX_INCREASE_DATA']],
    ['X:FINANCE(45)', ['MARKETVALUE_DATA', 'DIVIDEND_YIELD_DATA']],
    ['X:FINANCE(999)', []],
    ['CAPITAL:=5;X:CAPITAL*2', []],
    [definition('ADL'), ['INDEX_INCREASE_DATA', 'INDEX_INCREASE_DATA']],
    [definition('VOL'), ['SYMBOL_DATA']],
    [definition('TUR'), []],
    [definition('ShareHolder'), ['SHAREHOLDER_DATA']],
    [definition('Margin2'), ['MARGIN_BALANCE']],
    ["X:SF(2020,1,'EPS')+SF(2020,1,'ROE')+SF(2020,9,'ROE')", ['SECTION_SF']],
  ])('%s', (source, expected) => {
    expect(names(source)).toEqual(expected)
  })

  test('a job knows where its name stands', () => {
    // `X:1;` and its line break take the offsets 0 to 4 and `Y:` takes 5 and 6, so the name starts
    // at 7.
    expect(jobsOf('X:1;\nY:HK2SHSZ(1)')[0]).toMatchObject({
      FunctionName: 'HK2SHSZ',
      Token: { Index: 7, Line: 2 },
    })
  })
})
