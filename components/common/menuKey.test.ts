// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest'
import { aimMenuKey } from './menuKey'

it('opens the menu of what is selected by the menu key, or of the chart in sight, and leaves the mouse alone', () => {
  Element.prototype.checkVisibility = function () {
    return !this.closest('[hidden]')
  }
  // Listens on the window in the capture phase, so it gets the event before the body does and can
  // withhold it.
  aimMenuKey()
  document.body.innerHTML = `
    <div><p role="row">平安银行</p><p role="row" aria-selected="true">万科A</p></div>
    <section><canvas hidden>分时</canvas><canvas>K线</canvas></section>`
  const asked = vi.fn<(name: string) => void>()
  for (const type of ['mousedown', 'contextmenu'])
    document.body.addEventListener(type, ({ target }) =>
      asked(`${type} ${(target as Element).textContent}`),
    )
  const ask = (selector: string, button: number) => {
    const press = new MouseEvent('contextmenu', { bubbles: true, button })
    document.querySelector(selector)!.dispatchEvent(press)
    // Empties the record, so that the next asking sees its own events only.
    return asked.mock.calls.splice(0).flat()
  }

  // The event sent to the div never arrives. The two sent to the row instead have button 2, so aim
  // lets them pass.
  expect(ask('div', -1)).toEqual(['mousedown 万科A', 'contextmenu 万科A'])
  expect(ask('section', -1)).toEqual(['contextmenu K线'])
  expect(ask('p', 2)).toEqual(['contextmenu 平安银行'])
})
