// @vitest-environment happy-dom
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import DrawingDialogs from './DrawingDialogs.vue'
import type { ChartDrawings } from './useDrawings'

test('a right click on the palette opens no menu: neither that of the chart nor that of the engine', () => {
  const chart = document.createElement('div')
  const openMenu = vi.fn()
  chart.addEventListener('contextmenu', openMenu)
  const drawings = { isPaletteShown: true } as ChartDrawings
  mount(DrawingDialogs, {
    props: { drawings },
    attachTo: chart,
    global: { stubs: { QuoteDrawPictureTool: { template: '<menu />' }, TipsConfirm: true } },
  })
  // It must bubble to be able to reach the chart's listener, and be cancelable, since otherwise
  // defaultPrevented would stay false whatever the palette does.
  const press = new MouseEvent('contextmenu', { bubbles: true, cancelable: true })
  chart.querySelector('menu')!.dispatchEvent(press)
  // The empty call list shows that the event stopped before it came to the chart's element.
  expect([press.defaultPrevented, openMenu.mock.calls]).toEqual([true, []])
})
