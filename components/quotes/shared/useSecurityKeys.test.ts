// @vitest-environment happy-dom
import { beforeEach, expect, it, vi } from 'vitest'

const publish = vi.fn()
const jumps = { jumpToTickDetial: vi.fn(), jumpToPriceDistribution: vi.fn() }
const trackHotkey = vi.fn()
vi.mock('@/app_shell/zuf', () => ({ zuf: fakeZuf({ channel: { publish } }) }))
vi.mock('@/app_shell/jumps/jumps', () => ({
  ...jumps,
  jumpToDeepMaterial: vi.fn(),
}))
vi.mock('@/app_shell/tracking/usageTracker', () => ({ usageTracker: { trackHotkey } }))
/**
 * Loaded after `jumps` has its value, because the mock factory spreads it as soon as the module is
 * first imported.
 */
const { useSecurityKeys } = await import('./useSecurityKeys')

const share = { prod_code: '600000', finance_mic: 'XSHG', hq_type_code: 'ESA.M' }

/** Presses a key in a screen, and tells whether the page was kept from its own use of it. */
function press(
  init: KeyboardEventInit,
  { selected = share as typeof share | null, tag = 'div', own = {} } = {},
) {
  const element = document.createElement(tag)
  // `null` stands for no selection, since passing `undefined` would bring back the default
  // `share`. The tag matters because the element itself is the event's target, which is how an
  // `input` passes for typing.
  element.addEventListener(
    'keydown',
    useSecurityKeys(() => selected ?? undefined, { quotes() {}, ...own }),
  )
  // Unless the event is cancelable, `preventDefault` has no effect and `defaultPrevented` stays
  // false.
  const event = new KeyboardEvent('keydown', { ...init, cancelable: true })
  element.dispatchEvent(event)
  return event.defaultPrevented
}

beforeEach(() => vi.clearAllMocks())

it('leads from the selected security to its views, and reports it', () => {
  expect(press({ key: 'F1' })).toBe(true)
  expect(jumps.jumpToTickDetial).toHaveBeenCalledWith(share)
  press({ key: 'R', ctrlKey: true })
  expect(publish).toHaveBeenCalledWith('quote/relatedPlate', { code: share, eventName: 'open' })
  // The capital R is recorded as `Control+r`, and the security by its key text.
  expect(trackHotkey.mock.calls).toEqual(
    ['F1', 'Control+r'].map((hotkey_type) => [{ hotkey_type, stock_code: '600000.XSHG' }]),
  )
})

it('keeps the page from loading anew, also while no security is selected', () => {
  expect(press({ key: 'r', ctrlKey: true }, { selected: null })).toBe(true)
})

it.each([
  ['without a selected security', { key: 'F1' }, { selected: null }],
  ['while the key is still held', { key: 'F1', repeat: true }, {}],
  ['while the user types', { key: 'F1' }, { tag: 'input' }],
  ['where the screen has no use for it', { key: 'F2' }, { own: { distribution: () => false } }],
])('does nothing %s', (_, key, screen) => {
  // In the F2 case the screen's own `distribution` replaces the usual jump and answers false,
  // which counts as nothing done and so leaves no usage record. The held key and the missing
  // selection both end before any command is called.
  press(key, screen)
  expect(jumps.jumpToTickDetial).not.toHaveBeenCalled()
  expect(jumps.jumpToPriceDistribution).not.toHaveBeenCalled()
  expect(trackHotkey).not.toHaveBeenCalled()
})
