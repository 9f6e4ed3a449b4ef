// @vitest-environment happy-dom
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, expect, it, vi } from 'vitest'

/**
 * Answers nothing by itself. A test takes the callback, the second argument, out of the recorded
 * calls, and so decides when a search ends and with what.
 */
const getWizardData = vi.fn()
vi.mock('@/app_shell/zuf', () => ({ zuf: fakeZuf({ api: { fin: { cache: { getWizardData } } } }) }))
vi.mock('@/app_shell/storage/userStorage', () => ({ openUserStorage: async () => undefined }))
/**
 * Each choice that was carried out, in order, with what `bringToFront` answered for its jump.
 */
const opened: [hotKey: string, isInFront: boolean][] = []
vi.mock('./choices', () => ({
  handleEnter: (choice: object, { jump }: { jump: number }) =>
    opened.push([Object.keys(choice)[0]!, bringToFront(jump)]),
}))
/**
 * Loaded here and not by import statements at the top, as those would run the mock factories
 * before `getWizardData` has its value.
 */
const { leaveComposedKeys } = await import('@/components/common/composedKeys')
const { nextSecurity } = await import('@/app_shell/jumps/nextSecurity')
const { bringToFront, goToTab } = await import('@/app_shell/jumps/order')
const { useKeyboardStore } = await import('@/app_shell/store/keyboard')
const { default: FloatKeyboardWizard } = await import('./FloatKeyboardWizard.vue')

leaveComposedKeys()
HTMLElement.prototype.showPopover = () => {}
afterEach(() => vi.useRealTimers())

it('keeps what was entered from a press elsewhere, until its user has given the search up', async () => {
  // Only the timeouts are faked, so that the five seconds below pass at once.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  setActivePinia(createPinia())
  const keyboard = useKeyboardStore()
  keyboard.firstKey = '6'
  const wizard = mount(FloatKeyboardWizard, { attachTo: document.body })
  await flushPromises()
  const pressElsewhere = () =>
    document.body.dispatchEvent(new Event('pointerdown', { bubbles: true }))

  await wizard.get('input').trigger('keydown', { key: 'Enter' })
  // The search is out and has no answer yet: this is the state in which a press elsewhere must not
  // close the wizard.
  expect([getWizardData.mock.calls.length, nextSecurity.isComing()]).toEqual([1, true])
  pressElsewhere()
  expect(wizard.emitted('close')).toBeUndefined()

  // Still without an answer, but after this wait the same press closes it.
  await vi.advanceTimersByTimeAsync(5_000)
  pressElsewhere()
  expect(wizard.emitted('close')).toHaveLength(1)
  wizard.unmount()
})

it('closes after a press elsewhere once nothing is found, unless its user types on', async () => {
  setActivePinia(createPinia())
  const wizard = mount(FloatKeyboardWizard, { attachTo: document.body })
  // Enters a text, presses elsewhere and returns the callback of the search that this has just
  // begun.
  const enterAndLeave = async (text: string) => {
    await wizard.get('input').setValue(text)
    await wizard.get('input').trigger('keydown', { key: 'Enter' })
    document.body.dispatchEvent(new Event('pointerdown', { bubbles: true }))
    return getWizardData.mock.lastCall![1] as (found: object[]) => void
  }
  // The empty answer to 9 arrives when the field already holds 8, so the wizard stays. For 7
  // nothing is typed afterwards, and the empty answer closes it.
  const answer = await enterAndLeave('9')
  await wizard.get('input').setValue('8')
  answer([])
  await flushPromises()
  expect(wizard.emitted('close')).toBeUndefined()
  ;(await enterAndLeave('7'))([])
  await flushPromises()
  expect(wizard.emitted('close')).toHaveLength(1)
  wizard.unmount()
})

it('stays for a name that an input method composes while the one before is found', async () => {
  setActivePinia(createPinia())
  const wizard = mount(FloatKeyboardWizard, { attachTo: document.body })
  const input = wizard.get('input')
  // The returned function looks up the latest search when it is called, not when it is made, so it
  // has to be called before the next code is entered.
  const enter = async (text: string) => {
    await input.setValue(text)
    await input.trigger('keydown', { key: 'Enter' })
    return () => {
      getWizardData.mock.lastCall![1]([{ type: 'shortcut', prod_code: text }], false)
      return flushPromises()
    }
  }
  const find = await enter('61')
  input.element.focus()
  // The composition begins before 61 is found, so that answer must leave the wizard open. Once the
  // composition has ended, finding 62 closes it, and the count of one shows that 61 did not close
  // it as well.
  await input.trigger('compositionstart')
  await find()
  expect(wizard.emitted('close')).toBeUndefined()
  await input.trigger('compositionend')
  const findNext = await enter('62')
  await findNext()
  expect(wizard.emitted('close')).toHaveLength(1)
  wizard.unmount()
})

it.each([
  [
    'brings the second of two codes to the front, over a tab that was clicked between them',
    1,
    '62',
  ],
  ['leaves a tab in front that was clicked after both codes', 2, undefined],
])('%s', async (_, clickedAfter, inFront) => {
  setActivePinia(createPinia())
  // The loop below answers every recorded call, so those of earlier tests must be gone.
  getWizardData.mockClear()
  opened.length = 0
  const wizard = mount(FloatKeyboardWizard, { attachTo: document.body })
  for (const [index, code] of ['61', '62'].entries()) {
    await wizard.get('input').setValue(code)
    await wizard.get('input').trigger('keydown', { key: 'Enter' })
    // With 1 the click falls between 61 and 62, with 2 it comes after both.
    if (index + 1 === clickedAfter) goToTab()
  }
  // Both answers come after all the entering and clicking, so what ends up in front depends on
  // when a code was entered, not on when it was found.
  for (const [{ inputKey }, answer] of getWizardData.mock.calls)
    answer([{ type: 'shortcut', prod_code: inputKey }], false)
  await flushPromises()
  expect(opened.map(([hotKey]) => hotKey)).toEqual(['61', '62'])
  // Looks at the last choice that came to the front; undefined means that neither did, and the
  // clicked tab keeps its place.
  expect(opened.findLast(([, isInFront]) => isInFront)?.[0]).toBe(inFront)
  wizard.unmount()
})
