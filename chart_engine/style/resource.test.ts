/*
 * Checks how the shared style is built from skin and pixel ratio, and which parts of an override
 * it accepts. All tests work on the same object, so each one has to leave it rebuilt.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { ChartStyleResource as style } from './resource'

// The globals go back first, because setting the lookup rebuilds the style and reads the pixel
// ratio at that moment.
afterEach(() => {
  vi.unstubAllGlobals()
  style.SetColorLookup(() => '')
})

test('fonts and lengths follow the pixel ratio, colours the skin', () => {
  vi.stubGlobal('window', { devicePixelRatio: 2 })
  style.SetColorLookup((name) => (name === '--common-stock-up-color' ? 'red' : ''))
  expect(style.TitleFont).toMatch(/^24px /)
  expect(style.Frame.XBottomOffset).toBe(8)
  expect(style.Index.NotSupport.Font).toMatch(/^14px /)
  expect([style.UpBarColor, style.DownBarColor]).toEqual(['red', ''])
})

test('an override replaces what it names, and lasts until the style is read again', () => {
  style.SetStyle({
    TooltipAlpha: 0,
    TitleFont: 'a',
    Minute: { PriceColor: 'blue' },
    KLine: { MaxMin: { Font: 'b' } as never },
    DrawPicture: { LineColor: ['red'] },
    OverlayFrame: { BolderPen: 'red' },
    ColorArray: ['x'],
  })
  // The 0 for TooltipAlpha is skipped as falsy, so the default stays.
  expect(style).toMatchObject({ TooltipAlpha: 0.92, TitleFont: 'a', ColorArray: ['x'] })
  expect(style.Minute).toMatchObject({ PriceColor: 'blue', VolBarColor: 'rgb(238,127,9)' })
  // Replacement goes one level deep: MaxMin is swapped whole and loses its colour.
  expect(style.KLine.MaxMin.Color).toBeUndefined()
  expect(style.DrawPicture).toEqual({ LineColor: ['red'], PointColor: undefined })
  // OverlayFrame is in neither list of keys, so its override is ignored.
  expect(style.OverlayFrame.BolderPen).not.toBe('red')

  style.UpdateStyle()
  expect(style.TitleFont).not.toBe('a')
  // ColorArray has no default that could overwrite it.
  expect(style.ColorArray).toEqual(['x'])
})
