// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { builders } from '@/chart_engine/facade/builders'
import { charts } from '../hub/charts'
import type { ChartKind } from '../hub/types'
import { buildChartOption } from './chartOption'

test('the engine knows every kind of chart that a screen can show', () => {
  // Bonds have charts of their own.
  const kinds = Object.keys(charts).filter((kind) => !kind.includes('BOND'))
  // A kind without a builder falls back to history bars, whose type the engine knows. Only the
  // count of distinct types would show that such a kind was forgotten.
  const types = kinds.map((kind) => {
    return buildChartOption({ trendOrKline: kind as ChartKind }).Type!
  })
  // Funds are drawn as any other security is.
  expect(new Set(types).size).toBe(types.length - 2)
  // Comparing a list instead of a flag makes a failure name the types that are missing.
  expect(types.filter((type) => !builders.has(type))).toEqual([])
})

test('bars have their prices on the side that the screen names', () => {
  const sideOf = (yAxisTextDirection: 'LEFT' | 'RIGHT') =>
    buildChartOption({ trendOrKline: 'KLINE', yAxisTextDirection })
  // The empty second frame accepts any content, but toMatchObject still requires exactly two
  // frames.
  expect(sideOf('LEFT')).toMatchObject({
    Border: { Left: 60, Right: 10, Top: 0, Bottom: 25 },
    Frame: [{ IsShowLeftText: true, IsShowRightText: false }, {}],
  })
  // With the prices on the right, the left border shrinks to nothing, whereas the left layout
  // keeps 10 px on the other side.
  expect(sideOf('RIGHT').Border).toEqual({ Left: 0, Right: 60, Top: 0, Bottom: 25 })
})

test('the wheel zooms everywhere but on the page of a security', () => {
  // No kind is given here, so these are history bars; the wheel setting is added after the
  // builder, for every kind alike.
  const wheel = (featureType: number) => buildChartOption({ featureType }).EnableWheel
  expect([wheel(1), wheel(4)]).toEqual([false, true])
})
