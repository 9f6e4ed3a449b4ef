// @vitest-environment happy-dom
import { effectScope, nextTick, ref } from 'vue'
import { expect, it, vi } from 'vitest'
import { useListKeys } from './listKeys'

it('gives an open list its keys wherever the keyboard is, and leaves it to typed codes', async () => {
  // A canvas takes the focus only with a tabindex.
  document.body.innerHTML = `<canvas tabindex="0"></canvas><button>日线</button><button>周线</button>`
  const chart = document.querySelector('canvas')!
  const lines = document.querySelectorAll('button')
  const isOpen = ref(false)
  const scope = effectScope()
  scope.run(() => useListKeys(isOpen, () => lines))
  const beneath = vi.fn<(key: string) => void>()
  document.body.addEventListener('keydown', ({ key }) => beneath(key))
  let last: KeyboardEvent | undefined

  async function press(...keys: string[]) {
    isOpen.value = true
    await nextTick()
    for (const key of keys) {
      last = new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true })
      // Looks up the focused element for every key, as the one before may have moved the focus.
      document.activeElement!.dispatchEvent(last)
    }
    // splice empties the record of calls, so each press reports only the keys that got through
    // during it.
    return [isOpen.value, document.activeElement!.textContent, ...beneath.mock.calls.splice(0)]
  }

  chart.focus()
  // The first arrow enters the list at 日线 and the second goes on to 周线. Enter on a line leaves the
  // list open, as the button itself answers it.
  expect(await press('ArrowDown', 'ArrowDown', 'Enter')).toEqual([true, '周线'])
  isOpen.value = false
  await nextTick()
  expect(document.activeElement).toBe(chart)

  // With no line focused, Enter merely closes the list. The focus is on the canvas, whose text is
  // ''.
  expect(await press('Enter')).toEqual([false, ''])
  expect(last?.defaultPrevented, 'it presses whatever gets the keyboard back').toBe(true)
  await nextTick()
  expect(await press('Escape')).toEqual([false, ''])
  await nextTick()
  expect(await press('6')).toEqual([false, '', ['6']])
  scope.stop()
})
