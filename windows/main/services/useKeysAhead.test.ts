// @vitest-environment happy-dom
import { flushPromises } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { type EffectScope, effectScope } from 'vue'

vi.mock('@/app_shell/zuf', () => ({
  zuf: fakeZuf({
    api: { platform: { publish: async () => undefined } },
    channel: { publish: vi.fn() },
  }),
}))
const { nextSecurity } = await import('@/app_shell/jumps/nextSecurity')
const { openFound, openView, openTab } = await import('@/app_shell/jumps/jumps')
const { goToTab, claimView } = await import('@/app_shell/jumps/order')
const { useCommonStore } = await import('@/app_shell/store/common')
const { useKeysAhead } = await import('./useKeysAhead')

const share = { prod_code: '600519', finance_mic: 'XSHG', hq_type_code: 'ESA.M' }
let scope: EffectScope
let heard: string[]

/**
 * With a tabIndex of -1 a div can take the focus by script. The service catches keydown on window
 * in the capture phase, so a key it holds gets into heard only when it is dispatched again.
 */
function addView(name: string) {
  const view = document.createElement('div')
  view.tabIndex = -1
  view.addEventListener('keydown', ({ key }) => heard.push(`${name} ${key}`))
  return document.body.appendChild(view)
}

let [board, page]: HTMLElement[] = []
beforeEach(() => {
  setActivePinia(createPinia())
  heard = []
  document.body.innerHTML = ''
  ;[board, page] = [addView('board'), addView('page')]
  useCommonStore().setSelectedTab({ code: '10200' })
  scope = effectScope()
  scope.run(useKeysAhead)
})
afterEach(async () => {
  // nextSecurity outlives the scope and the store, so a choice still under way would reach into
  // the next test.
  scope.stop()
  await nextSecurity.arrived()
})

function press(keys: string, target = board!) {
  // "Ctrl+r" gives the key "r" and held "Ctrl"; "F5" leaves held undefined.
  const [key, held] = keys.split('+').reverse()
  const init = {
    key,
    code: `Digit${key}`,
    ctrlKey: held === 'Ctrl',
    altKey: held === 'Alt',
    bubbles: true,
    cancelable: true,
  }
  target.dispatchEvent(new KeyboardEvent('keydown', init))
}

/** A code was entered, and its search has not answered yet. Answers what ends that. */
function search() {
  // A promise runs its executor at once, so end is assigned before it is returned. Called without
  // an argument, it ends a search that found nothing.
  let end!: (found?: typeof share) => void
  const found = new Promise<typeof share | undefined>((resolve) => (end = resolve))
  void openFound(found, (security, jump) => openView('10100', { security: { ...security } }, jump))
  return end
}

/**
 * The tab comes before the focus, because focusin hands keys over only while the quote view is
 * selected. The last flush lets the asynchronous deliver finish.
 */
async function show(code: string) {
  await flushPromises()
  useCommonStore().setSelectedTab({ code })
  await flushPromises()
  page!.focus()
  await flushPromises()
}

it('keeps for the quote view what is pressed while that is on its way', async () => {
  press('Enter')
  void useCommonStore().updateStockCodeKey({ ...share })
  // Enter and F5 are held; F6 and a 6 without Alt pass. The Enter before them passed too, as no
  // security was on its way yet.
  for (const key of ['Enter', 'F6', 'F5', '6']) press(key)
  expect(heard).toEqual(['board Enter', 'board F6', 'board 6'])
  await show('10100')
  expect(heard.slice(3)).toEqual(['page Enter', 'page F5'])
})

it('drops it with another view, which its user has opened instead', async () => {
  void useCommonStore().updateStockCodeKey({ ...share })
  press('F5')
  // F5 was stored with the jump that was newest at its press, and deliver passes on only keys of
  // the newest one.
  goToTab()
  await show('10101')
  await show('10100')
  expect(heard).toEqual([])
})

it('keeps it while a view comes that was opened before', async () => {
  const answer = search()
  press('F2')
  await show('10104')
  // Focusing an element that already has the focus fires no focusin, so the page must lose it
  // before show can focus it again.
  board!.focus()
  answer(share)
  await show('10100')
  expect(heard).toEqual(['page F2'])
})

it.each([
  [
    'keeps what its field has no use for, pressed in a search that has not answered yet',
    share,
    ['page F5', 'page PageDown', 'page r', 'page 2'],
  ],
  ['drops them where nothing is found', undefined, []],
])('%s', async (_, found, expected) => {
  const field = board!.appendChild(document.createElement('input'))
  press('F5', field)
  // From here on Enter, ArrowDown and Ctrl+v still pass, while F5, PageDown, Ctrl+r and Alt+2 are
  // held. If nothing is found, deliver filters those four out.
  const answer = search()
  for (const key of ['Enter', 'F5', 'ArrowDown', 'PageDown', 'Ctrl+r', 'Alt+2', 'Ctrl+v'])
    press(key, field)
  answer(found)
  await show('10100')
  expect(heard).toEqual(['board F5', 'board Enter', 'board ArrowDown', 'board v', ...expected])
})

it('hands them over beside a page of material once that has come', async () => {
  const showMaterial = (code: string) =>
    useCommonStore().setSelectedTab({ code: 'MBQ10002-F9', deepMaterial: { code } })
  showMaterial('600036')
  page!.focus()
  await flushPromises()
  void openFound(Promise.resolve(share), async (_, jump) => {
    claimView('MBQ10002-F9', jump)
    await openTab({ code: 'MBQ10002-F9' }, jump)
  })
  // The field gets the event but not the focus, so the page is still document.activeElement when
  // F5 is handed over.
  press('F5', board!.appendChild(document.createElement('input')))
  await flushPromises()
  expect(heard).toEqual([])
  // A new deepMaterial object sets off the watcher, which delivers without any focusin.
  showMaterial('600519')
  await flushPromises()
  expect(heard).toEqual(['page F5'])
})

it.each([
  ['the next code', search],
  [
    'an index by its key',
    () => void openView('10100', { security: { ...share, prod_code: '000001' } }),
  ],
])('drops what was meant for a code when its user has gone on to %s', async (_, goOn) => {
  const field = board!.appendChild(document.createElement('input'))
  const answer = search()
  press('F9', field)
  // A search returns the function that ends it, the index nothing, hence the optional call below.
  // F9 keeps the older jump either way.
  const answerNext = goOn()
  press('F8', field)
  answer(share)
  answerNext?.(share)
  await show('10100')
  expect(heard).toEqual(['page F8'])
})

it('keeps on the quote page what is about its security, and leaves the paging to it', async () => {
  const common = useCommonStore()
  await show('10100')
  page!.addEventListener('keydown', () => heard.push(common.stockCodeKey.prod_code))
  common.stockCodeKey = { ...share, prod_code: '600036' }
  void common.updateStockCodeKey({ ...share })
  // The next security is known, so PageDown passes at once and meets 600036. Ctrl+m waits for the
  // arrival and meets 600519.
  for (const key of ['PageDown', 'Ctrl+m']) press(key, page)
  await nextSecurity.arrived()
  await flushPromises()
  expect(heard).toEqual(['page PageDown', '600036', 'page m', '600519'])
})

it('has the quote page lead on from a code that is still looked up once that has come', async () => {
  await show('10100')
  const answer = search()
  // While the code is unknown, paging is held as well. The press came from the quote page, so its
  // own deliver hands it over without a new focusin.
  press('PageDown', page)
  expect(heard).toEqual([])
  answer(share)
  await flushPromises()
  expect(heard).toEqual(['page PageDown'])
})

it('says when each was pressed: the quote page takes what comes at once for one step', async () => {
  await show('10100')
  const times: number[] = []
  page!.addEventListener('keydown', ({ timeStamp }) => times.push(timeStamp))
  const answer = search()
  const now = performance.now()
  for (const value of [now - 200, now - 100]) {
    const event = new KeyboardEvent('keydown', { key: 'PageDown', bubbles: true })
    // An own property covers the read-only timeStamp of the prototype. The copies must carry these
    // times, not those of their own creation.
    page!.dispatchEvent(Object.defineProperty(event, 'timeStamp', { value }))
  }
  answer(share)
  await flushPromises()
  expect(times).toEqual([now - 200, now - 100])
})
