// @vitest-environment happy-dom
import { flushPromises, mount, type VueWrapper } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'

/**
 * Has no hq_type_code, so completing such a security has to look one up.
 */
const found = (prod_code: string, more: object = {}) => ({
  prod_code,
  display_prod_code: prod_code,
  prod_name: `名${prod_code}`,
  finance_mic: 'XSHE',
  categroyName: 'A股',
  ...more,
})
/**
 * Keyed by what getProductList is asked for. A market that is missing here has an empty list,
 * which leads to the fallback under XSHG.ESA.M. The names differ by source, so an assertion can
 * tell where a list came from.
 */
const products: Record<string, object[]> = { XSHE: [found('深')], 'XSHG.ESA.M': [found('沪')] }
/**
 * getWizardData only records its calls. Nothing is found until a test runs the recorded callback
 * through answer(), which lets it choose the order and the moment.
 */
const cache = {
  getWizardData: vi.fn(),
  getHqTypeCode: async () => 'ESA.M',
  getProdDetail: async () => ({ prod_name: '美元人民币即期报价', hq_type_code: 'FSRH' }),
  getProductList: ([market]: string[]) => products[market!] ?? [],
}
const plate = { getSecurityByHsexchangecode: async () => [found('基')] }
vi.mock('@/app_shell/zuf', () => ({ zuf: fakeZuf({ api: { fin: { cache, plate } } }) }))
vi.mock('@/app_shell/store/optionals', () => ({
  DEFAULT_KEY: 'default',
  useOptionalsStore: () => ({ optionalData: { default: { items: [found('自')] } } }),
}))
vi.mock('@/app_shell/store/keyboard', () => ({
  useKeyboardStore: () => ({ shortcutsData: { 60: { desc: '涨幅排名' } } }),
}))
/**
 * These have to be dynamic imports: vi.mock is hoisted above the constants, and a static import
 * would run the factories before cache and plate are initialised.
 */
const { leaveComposedKeys } = await import('@/components/common/composedKeys')
const { default: InputFrame } = await import('./InputFrame.vue')
const { default: InstrumentInput } = await import('./InstrumentInput.vue')
const { useCommonStore } = await import('@/app_shell/store/common')

HTMLElement.prototype.showPopover = () => {}
leaveComposedKeys()

let box: VueWrapper
const input = () => box.find('input')
const codes = () => box.findAll('li > :first-child').map((code) => code.text())
/**
 * One entry for each search sent, repeated ones included. Its order is the one that the "to" of
 * answer() counts in.
 */
const asked = () => cache.getWizardData.mock.calls.map(([query]) => query.inputKey)
/** What was taken by Enter or a double click. */
const chosen = () => box.emitted<[object]>('dblclick')?.map(([security]) => security)

/**
 * Sets the whole text at once, then lets the time pass. A search by typing goes out after 200 ms,
 * so a shorter pause leaves it pending.
 */
async function type(text: string, pause = 200) {
  await input().setValue(text)
  await vi.advanceTimersByTimeAsync(pause)
}
/**
 * Answers the newest search unless "to" gives the index of another, and then lets the promises
 * that hang on it settle.
 */
async function answer(items: object[], { to = -1, isFailed = false } = {}) {
  cache.getWizardData.mock.calls.at(to)![1](items, isFailed)
  await flushPromises()
}
/**
 * Sends a keydown and nothing else: the text changes only if the component itself writes the key.
 */
async function press(key: string, init = {}) {
  await input().trigger('keydown', { key, ...init })
  await flushPromises()
}

beforeEach(() => {
  setActivePinia(createPinia())
  // Only the timeouts are faked, so searches wait for the test to advance the clock while promises
  // settle as usual.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  cache.getWizardData.mockClear()
})
// Some tests attach the box to document.body, where it would otherwise stay into the next test.
afterEach(() => {
  box.unmount()
  vi.useRealTimers()
})

it('searches for a pasted code without its blanks, and for blanks not at all', async () => {
  box = mount(InputFrame)
  await type(' ')
  await type(' 600519 ')
  expect(asked()).toEqual(['600519'])
})

it('searches for a code that came in full width, and for a name as it is written', async () => {
  box = mount(InputFrame)
  await type('６００５１９')
  await type('万科Ａ')
  expect(asked()).toEqual(['600519', '万科Ａ'])
})

it('searches when the typing pauses, and shows only what the newest text finds', async () => {
  box = mount(InputFrame)
  // One ms short of the pause: the next text clears the timer, so "6" is never asked for.
  await type('6', 199)
  await type('60')
  // "600" has not been sent yet, but typing it has already cancelled "60", whose answer must
  // therefore show nothing.
  await type('600', 0)
  await answer([found('60')])
  expect(codes()).toEqual([])
  await vi.advanceTimersByTimeAsync(200)
  await answer([found('600', { gilcode: '600.SZ', prod_name: '退市甲（终止上市）' })])
  // The old search answers again, now after the newer one, and must not replace its result.
  await answer([found('60')], { to: 0 })
  expect(asked()).toEqual(['60', '600'])
  expect(box.findAll('li [title], li small').map((each) => each.text())).toEqual([
    '600.SZ',
    '退市甲',
    '终止上市',
    'A股',
  ])
})

it('tells a failed search from one that found nothing', async () => {
  box = mount(InputFrame)
  await type('zzz')
  await answer([], { isFailed: true })
  expect(box.text()).toContain('搜索失败')
  // The button repeats the search with the same text, hence the second "zzz" among the queries.
  await box.find('button').trigger('click')
  await answer([])
  expect([box.text(), asked()]).toEqual(['未找到匹配项', ['zzz', 'zzz']])
})

it('moves the window by the wheel, and comes back to the active row by a key', async () => {
  box = mount(InputFrame)
  await type('0')
  await answer(Array.from({ length: 15 }, (_, row) => found(`${row}`)))
  // More turns than there is room for: of 15 results ten are in view, so the window stops with row
  // 5 at its top.
  for (let turn = 0; turn < 8; turn++) await box.trigger('wheel', { deltaY: 100 })
  expect(codes().join()).toBe('5,6,7,8,9,10,11,12,13,14')
  // The wheel has left row 0 active. The key moves on from there to row 1, and the window has to
  // return to show it.
  await press('ArrowDown')
  expect([codes()[0], box.find('[aria-selected=true] span').text()]).toEqual(['0', '1'])
})

// Each market gets its neighbours from another source: its own list, the fallback for an empty
// one, the plate service, or the user's own list. The currency pair also takes its type and name
// from the detail, without the suffix 即期报价.
it.each([
  ['XSHE', '深', { hq_type_code: 'ESA.M' }],
  ['XNAS', '沪', {}],
  ['OF', '基', {}],
  ['FXCFES', '自', { prod_name: '美元人民币', hq_type_code: 'FSRH' }],
])('takes a security of %s by Enter, with a list to step through', async (market, next, taken) => {
  box = mount(InputFrame, { props: { searchShortcuts: true } })
  await type('1')
  await answer([found('1', { finance_mic: market })])
  // Not flushed, so that the second Enter can come while the first is still being carried out. The
  // security must be emitted just once.
  await input().trigger('keydown', { key: 'Enter' })
  await press('Enter')
  expect(chosen()).toMatchObject([{ prod_code: '1', ...taken }])
  expect(useCommonStore().currProductList).toMatchObject([{ prod_code: next }])
  expect(input().element.value).toBe('')
})

it.each([
  ['a search', {}],
  ['a field that adds to a list', { blursEvent: true, autofocus: false, place: 0 }],
])(
  '%s takes all that was entered in turn, while the first is typed once more',
  async (_, props) => {
    box = mount(InputFrame, { props, attachTo: document.body })
    input().element.focus()
    await type('1', 0)
    // Sends the search without waiting for the pause. The second Enter adds none, as the queries
    // below show.
    await press('Enter')
    await press('Enter')
    // The entered text stays but is selected, so the next code typed replaces it.
    expect([input().element.selectionStart, input().element.selectionEnd]).toEqual([0, 1])
    await type('2', 0)
    await press('Enter')
    await type('1')
    expect(asked()).toEqual(['1', '2', '1'])
    // The second entry is answered first and has to wait: securities are emitted in the order in
    // which they were entered.
    await answer([found('2')], { to: 1 })
    expect(chosen()).toBeUndefined()
    await answer([found('1')], { to: 0 })
    expect(chosen()).toMatchObject([{ prod_code: '1' }, { prod_code: '2' }])
    // This answers the third query, which was only typed. It fills the list and leaves both the
    // text and the emitted securities alone.
    await answer([found('1')])
    expect([input().element.value, codes()]).toEqual(['1', ['1']])
  },
)

it('leaves the list to step through as it is where only a security is picked', async () => {
  box = mount(InputFrame)
  const before = useCommonStore().currProductList
  await type('1')
  await answer([found('1')])
  await press('Enter')
  expect(chosen()).toMatchObject([{ prod_code: '1' }])
  // Compared by identity: a new list with equal contents would fail too.
  expect(useCommonStore().currProductList).toBe(before)
})

it('keeps the list to step through for who comes back to the security that is shown', async () => {
  box = mount(InputFrame, { props: { searchShortcuts: true } })
  const common = useCommonStore()
  // Carries the type that a completed "1" gets, so that the two count as the same security.
  const shown = { ...found('1'), hq_type_code: 'ESA.M' }
  common.stockCodeKey = shown
  const enter = async () => {
    await type('1')
    await answer([found('1')])
    await press('Enter')
    return common.currProductList
  }
  // The view with the list was closed: there is none to keep.
  common.updateCurrProductList([])
  expect(await enter()).toMatchObject([{ prod_code: '深' }])
  // The list holds the security that is shown, so it is kept as the very same array instead of
  // being loaded anew.
  const list = [shown]
  common.updateCurrProductList(list)
  expect(await enter()).toBe(list)
})

it('takes what was entered before the box was there', async () => {
  // The line break counts as Enter: the search is out without any advance of the clock, and its
  // first result is taken.
  box = mount(InputFrame, { props: { firstKey: '60\n' } })
  await answer([found('60')])
  expect([asked(), chosen()]).toMatchObject([['60'], [{ prod_code: '60' }]])
})

// Enter that leaves plain letters behind was meant for a code. Shift merely ends the composition,
// and Enter after Chinese text has only confirmed the word.
it.each([
  ['Enter', 'gzmt', true],
  ['ShiftLeft', 'gzmt', false],
  ['Enter', '贵州茅台', false],
])('where %s ends a composition with "%s", that is entered: %s', async (code, data, isEntered) => {
  box = mount(InputFrame, { attachTo: document.body })
  // During a composition the key is just "Process", so the code alone tells which one was pressed.
  const press = new KeyboardEvent('keydown', { code, key: 'Process', isComposing: true })
  input().element.dispatchEvent(press)
  await type(data)
  await input().trigger('compositionend', { data })
  await answer([found('1')])
  expect(!!chosen()).toBe(isEntered)
})

it('searches once more by Enter where a search has failed', async () => {
  box = mount(InputFrame)
  await type('1')
  await answer([], { isFailed: true })
  // There is no result to take, so Enter sends the search again and takes what that one finds.
  await press('Enter')
  await answer([found('1')])
  expect(chosen()).toMatchObject([{ prod_code: '1' }])
})

it('begins with the key that opened it, and hands a hot key over as its entry', async () => {
  box = mount(InputFrame, { props: { firstKey: '6', searchShortcuts: true } })
  await vi.advanceTimersByTimeAsync(200)
  await answer([found('60', { type: 'shortcuts' })])
  expect(box.text()).toContain('快捷键')
  await box.find('li').trigger('dblclick')
  // What is emitted is the entry of the shortcuts store under its number, not the item that the
  // search returned.
  expect(chosen()).toEqual([{ 60: { desc: '涨幅排名' } }])
  await type('7')
  await box.setProps({ firstKey: 'Escape' })
  expect(input().element.value).toBe('')
})

it('takes a code as it is typed after the key that opened it, and asks an input method about a name', async () => {
  box = mount(InputFrame, { props: { firstKey: 'p' }, attachTo: document.body })
  // Plays the parent, which hands the text back as firstKey after each key. That echo must not
  // disturb what is being typed.
  box.vm.$watch(
    () => box.emitted('inputKey')?.length,
    () => box.setProps({ firstKey: input().element.value }),
  )
  const asksNobody = () => input().element.readOnly
  // The text grows from "p" to "pa", "paY" and "paYx", loses the "x" and ends as "paYh". Shift
  // writes nothing because its name is longer than one character.
  for (const key of ['a', 'Shift', 'Y', 'x', 'Backspace', 'h']) await press(key)
  expect([input().element.value, asksNobody()]).toEqual(['paYh', true])
  await press('ArrowDown')
  // A combination is not written into the text, but it gives the field back to the input method.
  // ArrowDown does not do so, as it only moves through the list.
  await press('c', { ctrlKey: true })
  expect(asksNobody()).toBe(false)
  await type('平安')
  expect([asked(), asksNobody()]).toEqual([['平安'], false])
  // Backspace on the single "6" would empty the field, so it is left to the engine. The others are
  // combinations or editing keys. None changes the text here, since a simulated keydown has no
  // default action.
  for (const [key, held] of [
    ['Backspace'],
    ['Backspace', { ctrlKey: true }],
    ['Insert', { shiftKey: true }],
    [' ', { ctrlKey: true }],
  ] as const) {
    // Emptied first, so that the "6" counts as a new opening key and the field is read-only again.
    await box.setProps({ firstKey: '' })
    await box.setProps({ firstKey: '6' })
    if (held) await press('0')
    expect(asksNobody()).toBe(true)
    await press(key, held)
    expect([input().element.value, asksNobody()]).toEqual([held ? '60' : '6', false])
  }
})

it.each([' ', 'Enter'])(
  'takes letters that find nothing for a name once "%s" ends them: an input method writes it in their place',
  async (end) => {
    box = mount(InputFrame, { props: { firstKey: 'm' }, attachTo: document.body })
    const { element } = input()
    const marked = () => element.value.slice(element.selectionStart!, element.selectionEnd!)
    await press('a')
    await vi.advanceTimersByTimeAsync(200)
    await answer([])
    expect([element.readOnly, marked()]).toEqual([true, ''])
    await press(end)
    // The letters are now selected for the input method to write over, and no second search was
    // sent. The trim allows for a blank among them.
    expect([element.readOnly, marked().trim(), asked()]).toEqual([false, 'ma', ['ma']])
  },
)

it.each([
  ['letters that find nothing', 'maotai', [], 'maotai'],
  ['no letters that find something', 'gz', [found('1')], ''],
  ['no name in which a word is missing', '贵茅台', [], ''],
])('has the word of an input method replace %s', async (_, text, items, replaced) => {
  box = mount(InputFrame, { attachTo: document.body })
  await type(text)
  await answer(items)
  const { element } = input()
  // Puts the caret after the first character, so a selection found later can only come from
  // compositionstart. In 贵茅台 that is where the missing word belongs, and nothing may be replaced.
  element.setSelectionRange(1, 1)
  await input().trigger('compositionstart')
  expect(text.slice(element.selectionStart!, element.selectionEnd!)).toBe(replaced)
})

it('as a field, closes its list by Escape before the dialog around it', async () => {
  box = mount(InputFrame, { props: { blursEvent: true } })
  const closeDialog = vi.fn()
  // Listens on the parent, so it hears only the keys that the field lets bubble out.
  box.element.parentElement!.addEventListener('keydown', closeDialog)
  await type('6')
  await answer([found('60')])
  await press('Escape')
  expect([codes(), input().element.value]).toEqual([[], '6'])
  expect(closeDialog).not.toHaveBeenCalled()
  await press('Escape')
  expect(closeDialog).toHaveBeenCalledOnce()
})

it('as a field, names its security whenever no search is going on', async () => {
  const modelValue = { ...found('000001'), hq_type_code: 'ESA.M' }
  const onUpdate = (chosen?: object) => box.setProps({ modelValue: chosen })
  box = mount(InstrumentInput, { props: { modelValue, 'onUpdate:modelValue': onUpdate } })
  await vi.advanceTimersByTimeAsync(200)
  // The label is put into the field without being searched for, even after the pause.
  expect([input().element.value, asked()]).toEqual(['000001 名000001', []])
  await type('0000')
  // Leaving without a choice drops the unfinished text and brings the label back.
  await input().trigger('focusout')
  expect(input().element.value).toBe('000001 名000001')
  await type('000002')
  await answer([found('000002')])
  await box.find('li').trigger('click')
  await flushPromises()
  // The type was looked up on the way. toEqual treats an undefined property like a missing one, so
  // categroyName must not carry a value.
  expect(box.emitted('update:modelValue')).toEqual([
    [{ ...found('000002'), categroyName: undefined, hq_type_code: 'ESA.M' }],
  ])
  await box.setProps({ disabled: true })
  expect(input().element.value).toBe('')
  await box.setProps({ disabled: false })
  expect([input().element.value, codes()]).toEqual(['000002 名000002', []])
})

it('as a field, keeps its name selected when it is clicked again, but leads into what is typed', async () => {
  const modelValue = { ...found('000001'), hq_type_code: 'ESA.M' }
  box = mount(InstrumentInput, { props: { modelValue }, attachTo: document.body })
  const { element } = input()
  // dispatchEvent answers false where a listener has prevented the default, here the placing of
  // the caret. That needs cancelable events.
  const movesCaret = () =>
    ['mousedown', 'mouseup'].map((type) =>
      element.dispatchEvent(new MouseEvent(type, { cancelable: true })),
    )
  expect(movesCaret()).toEqual([true, true])
  element.focus()
  expect(movesCaret()).toEqual([false, false])
  await type('0000')
  // Selected text alone does not hold the caret back: what the user has typed may be clicked into.
  element.select()
  expect(movesCaret()).toEqual([true, true])
})

it.each([
  ['finds', [found('000002')], '000002 名000002'],
  ['finds nothing', [], '000001 名000001'],
])(
  'as a field, keeps what Enter has asked for when the user is gone before it %s',
  async (_how, items, shown) => {
    const onUpdate = (chosen?: object) => box.setProps({ modelValue: chosen })
    const props = {
      modelValue: { ...found('000001'), hq_type_code: 'ESA.M' },
      'onUpdate:modelValue': onUpdate,
    }
    box = mount(InstrumentInput, { props, attachTo: document.body })
    input().element.focus()
    await type('000002', 0)
    await press('Enter')
    // The user leaves by blur and by a press elsewhere while the search is still open. Its answer
    // must set the security all the same, or restore the old label, and must open no list.
    input().element.blur()
    document.body.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true }))
    await answer(items)
    expect([input().element.value, codes()]).toEqual([shown, []])
  },
)
