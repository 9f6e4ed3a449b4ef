import { describe, expect, it } from 'vitest'
import { ArrayFormulaFunctions } from '../arrayFormulaFunctions'
import { ScriptIndicator } from '../scriptIndicator'
import { readable, seriesOf } from '../testSupport'

type Bar = [low: number, high: number, close: number, lots: number]

/** Runs a script with 100,000 shares in circulation, which are 1,000 lots. */
function run(script: string, bars: Bar[], stockday = [{ date: 1, capital: { a: 100_000 } }]) {
  const column = (index: number) => bars.map((bar) => bar[index]!)
  const series = seriesOf({ Low: column(0), High: column(1), Close: column(2), Vol: column(3) })
  const indicator = new ScriptIndicator('X', `X:${script};`, [])
  indicator.ExecuteScript(series, {
    Period: 0,
    NetworkFilter: (_, answer) => answer({ stock: [{ stockday }] }),
  })
  return indicator.Error?.message ?? readable(indicator.OutVar[0]!.values, bars.length)
}

const at = (price: number, lots: number): Bar => [price, price, price, lots]
const twoPrices = [at(10, 500), at(12, 500)]

describe('chips', () => {
  it.each<[string, Bar[], unknown]>([
    // Half of the first bar's 500 lots change hands: 250 at 10, and 500 at 12.
    ['WINNER(11)', twoPrices, [1, 0.333333]],
    ['WINNER(CLOSE)', twoPrices, [1, 1]],
    ['WINNER(9)', twoPrices, [0, 0]],
    ['COST(30)', twoPrices, [9.999951, 9.999951]],
    ['COST(100)', twoPrices, [9.999951, 11.990099]],
    ['COST(0)', twoPrices, [null, null]],
    ['COST(150)', twoPrices, [null, null]],
    ['COSTEX(13,9)', twoPrices, [10, 11.333333]],
    ['COSTEX(CLOSE,10)', [...twoPrices, at(10, 1)], [0, 12, 12]],
    ['LWINNER(2,11)', [at(5, 500), ...twoPrices], [null, 1, 0.333333]],
    ['PPART(1)', twoPrices, [null, 0.5]],
    ['PPART(0)', twoPrices, [1, 1]],
    ['PWINNER(1,CLOSE)', twoPrices, [null, null]],
    // A triangle of 10 cells rises by a 25th of the volume a cell.
    ['WINNER(10.02)', [[10, 10.1, 10.05, 100]], [0.12]],
    // One whose peak is off the middle holds its volume all the same.
    ['WINNER(10.5)', [[10, 10.4, 10, 500], at(12, 500)], [1, 0.333333]],
    ['WINNER(11)', [at(10, 500), at(12, 3000)], [1, 0]],
    ['WINNER(1.14)', [at(1.15, 1)], [0]],
    ['COST(50)', [at(1001, 1)], 'COST() 历史K线最大最小值错误, 超出(0,1000)范围'],
    ['LWINNER(0,CLOSE)', twoPrices, 'LWINNER() 第1个参数错误'],
  ])('%s of %j', (script, bars, expected) => expect(run(script, bars)).toEqual(expected))

  it.each(['COST(50)', 'WINNER(11)', 'LWINNER(1,11)', 'PPART(0)'])(
    '%s has no value without the capital',
    (script) => expect(run(script, twoPrices, [])).toEqual([null, null]),
  )
})

describe('the functions over plain lists', () => {
  const { ABS, COUNT, CROSS } = ArrayFormulaFunctions
  const none = undefined

  // prettier-ignore
  it.each([
    [ABS([-1.5, null, 2, NaN]), [1.5, null, 2, NaN]],
    [COUNT([1, 0, 3, null, 5], 2), [none, 1, 1, 1, 1]],
    [COUNT([1, 0, 3, null, 5], 6), []],
    [COUNT([1, 1], 0), [0, 0]],
    [CROSS([1, 2, 3, 2], [2, 2, 2, 2]), [none, 0, 0, 0]],
    [CROSS([1, 1, 3], [2, 2, 2]), [none, 0, 1]],
    [CROSS([null, 1, 3], [null, 2, 2]), [none, none, 1]],
    [CROSS([3, null, 3], [2, 2, 2]), [none, 0, 1]],
    [CROSS([1, 2, 3], [1, 2, 3, 4]), []],
    [CROSS([null, 1], [1, null]), []],
  ])('%j', (result, expected) => expect(result).toEqual(expected))
})
