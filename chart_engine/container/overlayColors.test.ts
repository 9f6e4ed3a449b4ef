/*
 * Tests which overlay colour each place gets.
 */
import { expect, test } from 'vitest'
import { ChartStyleResource as style } from '../style/resource'
import { OverlayColors } from './overlayColors'

test('overlays have the colours of their places in whichever order they come, and none of a line of the chart', () => {
  style.OverlaySymbol.Color = ['blue', 'teal', 'pink', 'olive']
  function colorsOf(places: number[]) {
    // A new instance remembers no colours from an earlier order.
    const colors = new OverlayColors()
    const taken: string[] = []
    for (const place of places)
      taken.push(colors.free({ own: ['blue'], taken }, `${place}`, place)!)
    return Object.fromEntries(places.map((place, i) => [place, taken[i]]))
  }
  // Leaving out blue puts teal, pink and olive at 0, 1 and 2, so place 2 gets olive even when it
  // comes first.
  expect(colorsOf([2, 0, 1])).toEqual({ 0: 'teal', 1: 'pink', 2: 'olive' })
  expect(colorsOf([0, 1, 2])).toEqual(colorsOf([2, 0, 1]))
})
