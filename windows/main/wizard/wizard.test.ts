// @vitest-environment happy-dom
import { flushPromises } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { type EffectScope, effectScope } from 'vue'

/**
 * A plain Map can stand for the user's storage, as openUserStorage resolves to it. It outlives the
 * single test, so beforeEach has to empty it.
 */
const stored = new Map<string, string>()
const platform = { subscribe: vi.fn(), unSubscribe: vi.fn(), publish: vi.fn() }
const track = vi.fn()
vi.mock('@/app_shell/zuf', () => ({
  zuf: fakeZuf({
    api: { platform, sa: { track }, logger: { log: vi.fn() } },
    channel: { publish: vi.fn() },
  }),
}))
vi.mock('@/app_shell/storage/userStorage', () => ({ openUserStorage: async () => stored }))
const jumps = {
  jumpWithinMarket: vi.fn(),
  jumpToQuoteFromDeepMaterial: vi.fn(),
  jumpToDeepMaterial: vi.fn(),
}
// Keeps the rest of the module real, because openFound is taken from it below. Just the three
// jumps are replaced, so that tests can see which one was chosen.
vi.mock('@/app_shell/jumps/jumps', async (original) => ({
  ...(await original<object>()),
  ...jumps,
}))
const ownWindow = { raise: vi.fn(), moveTop: vi.fn() }
vi.mock('../../auxiliary/ownWindow', () => ({ ownWindow }))
const withPlate = vi.fn()
vi.mock('@/market_data/wizard/wizard', () => ({ withPlate }))
const showMessageBox = vi.fn()
vi.mock('@/components/common/dialogs/boxes', () => ({ showMessageBox }))
const notify = vi.fn()
vi.mock('@/components/common/dialogs/notices', async (original) => ({
  ...(await original<object>()),
  notify,
}))

/**
 * These modules are imported dynamically because the mock factories above use constants of this
 * file. Static imports would run first, and the factories would then reach constants that are not
 * yet initialised.
 */
const { beginJump, bringToFront, goToTab } = await import('@/app_shell/jumps/order')
const { openFound } = await import('@/app_shell/jumps/jumps')
const { nextSecurity } = await import('@/app_shell/jumps/nextSecurity')
const { useCommonStore } = await import('@/app_shell/store/common')
const { useKeyboardStore } = await import('@/app_shell/store/keyboard')
const { openDialogs } = await import('../dialogs/openDialog')
const { useMainWindowHotkeys } = await import('../services/hotkeys')
const { browseHistory } = await import('./browseHistory')
const choices = await import('./choices')
const { useAwakeWizard } = await import('./useAwakeWizard')

let scope: EffectScope
beforeEach(() => {
  setActivePinia(createPinia())
  // Status 3 counts as loaded here: one test below goes back to 1 and sees the wizard wait until 3
  // is set again.
  useCommonStore().changeLoadingStatus(3)
  // Must come before the composables start. forward looks up the first recorded subscription,
  // which has to be the one made for the current test.
  vi.clearAllMocks()
  openDialogs.clear()
  stored.clear()
  scope = effectScope()
  scope.run(() => [useAwakeWizard(), useMainWindowHotkeys()])
})
afterEach(() => scope.stop())

/**
 * Returns what dispatchEvent returns: false once a handler has called preventDefault, which needs
 * cancelable. Bubbling lets a key pressed in a field or a view reach listeners further up.
 */
const press = (init: KeyboardEventInit, target: Element = document.body) =>
  target.dispatchEvent(new KeyboardEvent('keydown', { ...init, bubbles: true, cancelable: true }))
/**
 * Plays a key from another page: calls the handler of the first subscription with the record as
 * JSON text, the form in which the handler expects it.
 */
const forward = (eventKeyboard: object) =>
  platform.subscribe.mock.calls[0]![1](JSON.stringify({ eventKeyboard }))
/**
 * Lets pending promises settle before it looks, as the dialog may open asynchronously. In the
 * arrays below firstKey stands before this call and is therefore read before the wait.
 */
const isOpen = () => flushPromises().then(() => openDialogs.has('keyboardWizard'))
const showMaterial = () => useCommonStore().setSelectedTab({ code: 'MBQ10002-F9' })

it.each([
  [{ key: 'A', keyCode: 65, shiftKey: true }, 'A'],
  [{ key: '+', keyCode: 107 }, '+'],
  [{ key: '6', keyCode: 54, ctrlKey: true }, ''],
  [{ key: 'a', keyCode: 65, altKey: true }, ''],
  [{ key: 'a', keyCode: 65, metaKey: true }, ''],
  [{ key: 'Unidentified', keyCode: 65 }, ''],
  [{ key: 'F1', keyCode: 112 }, ''],
  [{ key: ' ', keyCode: 32 }, ''],
])('the key %j gives the wizard "%s"', async (key, text) => {
  press(key)
  // A key that yields text must also open the wizard, and one that yields none must leave it
  // closed, so the second value follows from the first.
  expect([useKeyboardStore().firstKey, await isOpen()]).toEqual([text, !!text])
})

it('keeps what is typed while the window still loads, until Escape', async () => {
  const common = useCommonStore()
  common.changeLoadingStatus(1)
  const type = (text: string) =>
    [...text].forEach((key) => press({ key, keyCode: key.charCodeAt(0) }))
  // Enter ends an entry and the next key starts a new one: "8" and Enter are replaced by "60" and
  // Enter, which leaves "60\n" when loading is done.
  type('8')
  press({ key: 'Enter' })
  type('60')
  press({ key: 'Enter' })
  expect(await isOpen()).toBe(false)
  common.changeLoadingStatus(3)
  expect([useKeyboardStore().firstKey, await isOpen()]).toEqual(['60\n', true])

  // Second round: the dialog is marked as closed and loading starts again. With Escape pressed in
  // the meantime, reaching status 3 opens nothing.
  openDialogs.clear()
  common.changeLoadingStatus(1)
  press({ key: 'Escape', keyCode: 27 })
  common.changeLoadingStatus(3)
  expect(await isOpen()).toBe(false)
})

it('hands over all keys of both sources, but of a field only Escape', async () => {
  const field = document.body.appendChild(document.createElement('input'))
  press({ key: '6', keyCode: 54 })
  forward({ key: '0', keyCode: 48 })
  // The "1" goes into an input, which deals with its own text, so the result stays "60". Escape
  // from the same input is still acted on and closes the wizard.
  press({ key: '1', keyCode: 49 }, field)
  // Text that is not JSON must neither throw nor change what has been typed.
  platform.subscribe.mock.calls[0]![1]('no record')
  expect([useKeyboardStore().firstKey, await isOpen()]).toEqual(['60', true])
  press({ key: 'Escape', keyCode: 27 }, field)
  expect(await isOpen()).toBe(false)
})

it('puts a key from another page before those that have overtaken it', () => {
  const keyboard = useKeyboardStore()
  const field = document.body.appendChild(document.createElement('input'))
  // Milliseconds since the epoch, 20 ms ago. Forwarded keys carry such a time, which lets them be
  // compared with keys that were pressed in this window.
  const time = performance.timeOrigin + performance.now() - 20
  forward({ key: '6', keyCode: 54, time })
  for (const key of '51234567890') {
    press({ key, keyCode: key.charCodeAt(0) }, field)
    // A key pressed in a field is not added to firstKey by the handler, so the test appends it, as
    // the wizard's own input would.
    keyboard.firstKey += key
  }
  // This "0" was pressed 10 ms after the "6" but before the eleven keys of the field, so it goes
  // in right behind the "6": "60", then "51234567890". The "9" has a later time than all of them
  // and goes to the end.
  forward({ key: '0', keyCode: 48, time: time + 10 })
  forward({ key: '9', keyCode: 57, time: time + 60_000 })
  expect(keyboard.firstKey).toBe('60512345678909')
})

it('takes a blank from another page as the end of what was typed there, and as no beginning', async () => {
  const type = (key: string) => forward({ key, keyCode: key.charCodeAt(0) })
  type(' ')
  expect([useKeyboardStore().firstKey, await isOpen()]).toEqual(['', false])
  for (const key of 'mao tai ') type(key)
  // With Ctrl held the blank is no text. Were it added, the result would end in two blanks.
  forward({ key: ' ', keyCode: 32, ctrlKey: true })
  expect(useKeyboardStore().firstKey).toBe('mao tai ')
})

it('enters what was typed on another page when Enter comes from there too', () => {
  const keyboard = useKeyboardStore()
  const type = (key: string) => forward({ key, keyCode: key.charCodeAt(0) })
  // Enter gets key code 69 here, which is that of the letter E, so it has to be recognised by its
  // name. With nothing typed before it, it leaves firstKey empty.
  type('Enter')
  expect(keyboard.firstKey).toBe('')
  for (const key of ['H', 'Q', 'Enter']) type(key)
  expect(keyboard.firstKey).toBe('HQ\n')
  // The line break has closed the entry "HQ", so "Z" replaces it and is not appended.
  type('Z')
  expect(keyboard.firstKey).toBe('Z')
})

// The window is raised for F3, which does something here, and just when the document lacks the
// focus. ArrowDown, and Enter without a code before it, give no reason to raise it.
it.each([
  ["an article's window", 'F3', false, 1],
  ["an article's window", 'ArrowDown', false, 0],
  ["an article's window", 'Enter', false, 0],
  ['a page in this window', 'F3', true, 0],
])(
  'brings the window forward for keys that act here but were pressed elsewhere: in %s, %s',
  (_from, key, hasFocus, times) => {
    vi.spyOn(document, 'hasFocus').mockReturnValue(hasFocus)
    forward({ key, keyCode: 0 })
    expect(ownWindow.raise).toHaveBeenCalledTimes(times)
  },
)

it('takes the keyboard from an embedded page whose key opens something here', () => {
  // An iframe with srcdoc can take the focus without loading anything from outside.
  const page = Object.assign(document.createElement('iframe'), { srcdoc: '<p>page</p>' })
  document.body.append(page)
  page.focus()
  forward({ key: 'ArrowDown', keyCode: 40 })
  // ArrowDown opens nothing here, so the page keeps the focus. F3 does open something, and the
  // focus then has to be back on the body for the next keys to arrive in this window.
  expect(document.activeElement).toBe(page)
  forward({ key: 'F3', keyCode: 114 })
  expect(document.activeElement).toBe(document.body)
})

it("leaves the keyboard to an article's window until the code that is typed there is entered, or its user pauses", async () => {
  vi.spyOn(document, 'hasFocus').mockReturnValue(false)
  forward({ key: '6', keyCode: 54 })
  // While the code is being typed the window moves to the top but is not raised, since raising it
  // would take the keyboard from the window in which the user types.
  expect([ownWindow.moveTop, ownWindow.raise].map(({ mock }) => mock.calls.length)).toEqual([1, 0])
  forward({ key: 'Enter', keyCode: 13 })
  expect(ownWindow.raise).toHaveBeenCalledOnce()
  // The second raise comes from the pause after typing. By default waitFor tries for one second,
  // so the pause has to be shorter than that.
  await vi.waitFor(() => expect(ownWindow.raise).toHaveBeenCalledTimes(2))
})

it('takes a key from another page for the security whose code was entered there', async () => {
  const heard = vi.fn()
  document.body.addEventListener('keydown', ({ key }) => heard(key))
  forward({ key: 'F9' })
  let find!: () => void
  // The executor of a promise runs at once, so find is set by the time openFound gets the promise.
  // The lookup stays open until find is called, and the keys of the next line arrive during it.
  void openFound(new Promise<undefined>((resolve) => (find = () => resolve(undefined))), vi.fn())
  for (const key of ['F9', 'PageDown', '6', 'Enter']) forward({ key })
  find()
  await nextSecurity.arrived()
  forward({ key: 'F8' })
  // Six keys were forwarded and the body hears two: a single F9 although it was sent twice, and
  // PageDown. The "6" and Enter belong to a new code, and F8 comes after the lookup has ended.
  expect(heard.mock.calls).toEqual([['F9'], ['PageDown']])
})

it('runs the function keys that no view has handled', () => {
  const view = document.body.appendChild(document.createElement('div'))
  view.addEventListener('keydown', (event) => event.preventDefault())
  // The view has called preventDefault, so this F3 must not jump. Otherwise 上证指数 would also stand
  // first in the list below.
  press({ key: 'F3' }, view)
  // True means that nobody prevented the default: F4 with Alt is left to the system, while plain
  // F4 is handled and returns false.
  expect(press({ key: 'F4', altKey: true })).toBe(true)
  expect(press({ key: 'F4' })).toBe(false)
  forward({ key: 'F3' })
  expect(jumps.jumpWithinMarket.mock.calls.map(([{ prod_name }]) => prod_name)).toEqual([
    '深证成指',
    '上证指数',
  ])

  forward({ key: 'F6' })
  expect(platform.publish.mock.calls).toMatchObject([['vyr/main/tab/create', { code: '10101' }]])
  forward({ key: 'F5' })
  showMaterial()
  // The same key depends on the selected tab: the first F5 came before material was shown and does
  // not count, so one call is expected.
  forward({ key: 'F5' })
  expect(jumps.jumpToQuoteFromDeepMaterial).toHaveBeenCalledOnce()
})

/**
 * Defaults are evaluated at each call: a new jump that starts now, from the tab selected now.
 * Tests pass an older jump or another tab to play a user who has moved on during the lookup.
 */
const handleEnter = (
  choice: Parameters<typeof choices.handleEnter>[0],
  jump = beginJump(),
  from = useCommonStore().selectedTabId,
) => choices.handleEnter(choice, { jump, from })

const share = (prod_code: string) => ({
  prod_code,
  finance_mic: 'XSHG',
  hq_type_code: 'ESA.M',
  gilcode: '',
})

it('opens a rate ranking with its plate, or says that it could not', async () => {
  const ranking = {
    desc: '沪深A股涨幅排名',
    callbackName: 'openRateRankBoard',
    name: '全部A股',
  } as const
  // The plate cannot be fetched, so no tab may be requested and the user gets a message instead.
  // The second attempt succeeds and passes the fetched tab on in the request.
  withPlate.mockRejectedValueOnce(new Error('offline'))
  void handleEnter({ 60: ranking })
  await flushPromises()
  expect(platform.publish).not.toHaveBeenCalled()
  expect(showMessageBox).toHaveBeenCalledOnce()

  const tab = { ...ranking, id: 1101001 }
  withPlate.mockResolvedValueOnce(tab)
  void handleEnter({ 60: ranking })
  await flushPromises()
  const request = { code: '10200', params: { tab, sortFieldName: 'px_change_rate' } }
  expect(platform.publish.mock.calls).toMatchObject([['vyr/main/tab/create', request]])
})

it('opens material for what has no quotes, and while material is shown if there is some', async () => {
  void handleEnter({ ...share('1'), secucategorytwo: 320004 })
  showMaterial()
  void handleEnter(share('2'))
  void handleEnter({ ...share('204001'), hq_type_code: 'D.REPO' })
  // The third choice is a repo, which goes to the quotes even while material is shown. Waiting for
  // its code also gives the two earlier choices time to finish.
  await vi.waitFor(() => expect(useCommonStore().stockCodeKey.prod_code).toBe('204001'))
  expect(jumps.jumpToDeepMaterial.mock.calls.map(([{ prod_code }]) => prod_code)).toEqual([
    '1',
    '2',
  ])
})

it('says that material could not be opened, and waits for it no longer', async () => {
  showMaterial()
  jumps.jumpToDeepMaterial.mockRejectedValueOnce(new Error('offline'))
  // The await is part of the check: a failed jump must be reported with a notice and not reject
  // the choice itself.
  await handleEnter(share('600036'))
  expect(notify).toHaveBeenCalledOnce()
})

it('leaves the material alone to which its user has gone while a code was looked up', async () => {
  const jump = beginJump()
  showMaterial()
  goToTab()
  // The code was entered on tab 10101, before the user went to the material. What counts is that
  // tab and not the selected one, so quotes are opened.
  void handleEnter(share('600036'), jump, '10101')
  await vi.waitFor(() => expect(useCommonStore().stockCodeKey.prod_code).toBe('600036'))
  expect(jumps.jumpToDeepMaterial).not.toHaveBeenCalled()
})

it('leaves the last choice before the others, however quickly they were made', async () => {
  const ranking = (name: string) =>
    void handleEnter({ 87: { desc: name, name, callbackName: 'createFundRankingTab' } })
  // None of the four is awaited, so they overlap. Their requests must still go out in the order of
  // the choices, which leaves 深圳基金 last.
  void handleEnter(share('600036'))
  ranking('上海基金')
  void handleEnter(share('600519'))
  ranking('深圳基金')
  await vi.waitFor(() => expect(platform.publish).toHaveBeenCalledTimes(4))
  const opened = platform.publish.mock.calls.map(([, tab]) => tab)
  expect(opened).toMatchObject([
    { code: '10100' },
    { params: { currPlate: '上海基金' } },
    { code: '10100' },
    { params: { currPlate: '深圳基金' } },
  ])
})

it('opens a ranking behind what its user has gone to while it was looked up', async () => {
  const callbackName = 'createFundRankingTab'
  const jump = beginJump()
  goToTab()
  await handleEnter({ 87: { desc: '', name: '上海基金', callbackName } }, jump)
  expect(platform.publish.mock.calls).toMatchObject([
    ['vyr/main/tab/create', { code: '10207', jump }],
  ])
  // goToTab came after this jump began, so the jump is outdated: its tab is still created but may
  // not come to the front.
  expect(bringToFront(jump)).toBe(false)
})

it('opens a ranking whose plate came late behind a later choice', async () => {
  let answer!: (tab: object) => void
  withPlate.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)))
  void handleEnter({ 61: { desc: '', name: '上证A股', callbackName: 'openRateRankBoard' } })
  void handleEnter(share('600036'))
  await vi.waitFor(() => expect(platform.publish).toHaveBeenCalledOnce())
  answer({ id: 1 })
  await flushPromises()
  expect(platform.publish.mock.calls).toMatchObject([
    [expect.anything(), { code: '10100' }],
    [expect.anything(), { code: '10200' }],
  ])
  const [code, ranking] = platform.publish.mock.calls.map(([, { jump }]) => jump)
  // Jumps are numbers that grow. The ranking is published second but was chosen first, so it
  // carries the smaller number and stays behind the quotes.
  expect(ranking).toBeLessThan(code)
})

it('runs a hot key, but none that is gone', async () => {
  // A key without an entry returns undefined at once, not a promise. The history checked at the
  // end has one item, so such a key is not remembered either.
  expect(handleEnter({ 99: undefined })).toBeUndefined()
  await handleEnter({
    87: { desc: '上海基金综合排名', name: '上海基金', callbackName: 'createFundRankingTab' },
  })
  expect(platform.publish.mock.calls).toMatchObject([
    ['vyr/main/tab/create', { code: '10207', params: { currPlate: '上海基金' } }],
  ])
  expect(track.mock.calls.flat()).toMatchObject([
    { operation_mode: '键盘精灵打开菜单', menu_name: '基金综合排名', menu_id: 10207 },
    { wizard_type: '功能快捷键', stock_name: '上海基金综合排名' },
  ])
  expect(await browseHistory.load()).toMatchObject([{ id: 'shortcut_87', market: '功能' }])
})

it('remembers the last thirty choices, each once', async () => {
  showMaterial()
  for (let code = 1; code <= 31; code++) void handleEnter(share(String(code)))
  void handleEnter(share('5'))
  const ids = (await browseHistory.load()).map(({ id }) => id)
  // After 31 choices the list holds 31 down to 2, as 1 has dropped out. Choosing 5 again moves it
  // to the front without adding an item, so 2 remains last. Trimming before removing the duplicate
  // would leave 29.
  expect([ids.length, ids[0], ids[1], ids.at(-1)]).toEqual([30, '5.XSHG', '31.XSHG', '2.XSHG'])
})

// In a list, entries that are null, lack an id or repeat an earlier one are dropped, and the
// cleaned list is written back. Text that is no list or no JSON gives an empty history and stays
// stored as it was.
it.each([
  ['[{"id":"a"},null,{"code":"b"},{"id":"a","code":"c"}]', [{ id: 'a' }], '[{"id":"a"}]'],
  ['{"id":"a"}', [], '{"id":"a"}'],
  ['[{', [], '[{'],
])('cleans the stored history %s', async (text, items, left) => {
  stored.set('keyboard.browseHistory', text)
  expect(await browseHistory.load()).toEqual(items)
  expect(stored.get('keyboard.browseHistory')).toBe(left)
})
