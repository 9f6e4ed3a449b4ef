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
const { nextSecurity } = await import('@/app_shell/jumps/choices')
const { settleChoice, useCommonStore } = await import('@/app_shell/store/common')
const { useKeysAhead } = await import('./useKeysAhead')

const share = { prod_code: '600519', finance_mic: 'XSHG', hq_type_code: 'ESA.M' }
let scope: EffectScope
let heard: string[]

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
  scope.stop()
  await nextSecurity.arrived()
})

function press(keys: string, target = board!) {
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

function choose() {
  void useCommonStore().updateStockCodeKey({ ...share })
  settleChoice()
}

/** A code was entered, and its search has not answered yet. Answers what ends that. */
function search() {
  let end!: (isFound: boolean) => void
  nextSecurity.follow(new Promise((resolve) => (end = resolve)))
  return () => end(false)
}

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
  for (const key of ['Enter', 'F6', 'F5', '6']) press(key)
  expect(heard).toEqual(['board Enter', 'board F6', 'board 6'])
  await show('10100')
  expect(heard.slice(3)).toEqual(['page Enter', 'page F5'])
})

it('drops it with another view, which its user has opened instead', async () => {
  void useCommonStore().updateStockCodeKey({ ...share })
  press('F5')
  await show('10101')
  await show('10100')
  expect(heard).toEqual([])
})

it('keeps it while a view comes that was opened before', async () => {
  const answer = search()
  press('F2')
  await show('10104')
  board!.focus()
  choose()
  answer()
  await show('10100')
  expect(heard).toEqual(['page F2'])
})

it.each([
  [
    'keeps what its field has no use for, pressed in a search that has not answered yet',
    true,
    ['page F5', 'page F8', 'page r', 'page 2'],
  ],
  ['drops them where nothing is found', false, []],
])('%s', async (_, isFound, expected) => {
  const field = board!.appendChild(document.createElement('input'))
  press('F5', field)
  const answer = search()
  for (const key of ['Enter', 'F5', 'ArrowDown', 'F8', 'Ctrl+r', 'Alt+2', 'Ctrl+v'])
    press(key, field)
  if (isFound) choose()
  answer()
  await show('10100')
  expect(heard).toEqual(['board F5', 'board Enter', 'board ArrowDown', 'board v', ...expected])
})

it('hands them over beside a page of material once that has come', async () => {
  const showMaterial = (code: string) =>
    useCommonStore().setSelectedTab({ code: 'MBQ10002-F9', deepMaterial: { code } })
  showMaterial('600036')
  page!.focus()
  await flushPromises()
  const answer = search()
  press('F5', board!.appendChild(document.createElement('input')))
  nextSecurity.follow(Promise.resolve(true))
  answer()
  await flushPromises()
  expect(heard).toEqual([])
  showMaterial('600519')
  await flushPromises()
  expect(heard).toEqual(['page F5'])
})

it('drops what was meant for a code when the next one is entered', async () => {
  const field = board!.appendChild(document.createElement('input'))
  const answers = [search()]
  press('F9', field)
  press('Enter', field)
  answers.push(search())
  press('F8', field)
  choose()
  for (const answer of answers) answer()
  await show('10100')
  expect(heard).toEqual(['board Enter', 'page F8'])
})

it('keeps on the quote page what is about its security, and leaves the paging to it', async () => {
  const common = useCommonStore()
  await show('10100')
  page!.addEventListener('keydown', () => heard.push(common.stockCodeKey.prod_code))
  common.stockCodeKey = { ...share, prod_code: '600036' }
  void common.updateStockCodeKey({ ...share })
  for (const key of ['PageDown', 'Ctrl+m']) press(key, page)
  await nextSecurity.arrived()
  await flushPromises()
  expect(heard).toEqual(['page PageDown', '600036', 'page m', '600519'])
})
