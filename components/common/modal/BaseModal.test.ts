// @vitest-environment happy-dom
import { ElColorPicker, ElSelect } from 'element-plus'
import { expect, onTestFinished, test, vi } from 'vitest'
import { createApp, h, nextTick, ref, type VNode } from 'vue'
import BaseDropdown from '../controls/BaseDropdown.vue'
import { showMessageBox } from '../dialogs/boxes'
import ConfirmDialog from '../dialogs/ConfirmDialog.vue'
import BaseModal from './BaseModal.vue'

/**
 * In spite of the type this is null when nothing matches, and the test of the open list relies on
 * that.
 */
const find = (selector: string) => document.querySelector<HTMLElement>(selector)!

/** Answers what the host has heard of the modal. */
function showForm() {
  document.body.innerHTML = '<div id="app"></div>'
  const heard: string[] = []
  const listeners = { onClose: () => heard.push('close'), onAccept: () => heard.push('accept') }
  // The fields differ in what they do with keys: some need Enter for themselves, others leave it
  // to the modal. The host only records what it is told and never hides the modal.
  const app = createApp(() =>
    h(BaseModal, { visible: true, ...listeners }, () => [
      h('input', { id: 'field' }),
      h('div', { id: 'rows', role: 'rowgroup' }),
      h('input', { id: 'search', role: 'combobox' }),
      h('input', { id: 'filter', type: 'search' }),
      h(ElSelect),
      h(ElColorPicker),
      h(BaseDropdown, { list: [{ name: '5', value: 5 }] }, () => h('button', { id: 'days' })),
    ]),
  )
  app.mount('#app')
  // Vue keeps a passing event from listeners that are as young as it is.
  vi.setSystemTime(Date.now() + 1000)
  onTestFinished(() => app.unmount())
  // The list goes on filling, so a test can press more keys and read it again.
  return heard
}

/**
 * The event bubbles, since it is sent to a field but has to reach the modal around it.
 */
const press = (selector: string, key: KeyboardEventInit) =>
  find(selector).dispatchEvent(new KeyboardEvent('keydown', { ...key, bubbles: true }))

// Enter accepts from a plain field, the dialog itself or a group of rows. A combobox, a search
// field and a button keep it, and a key held down does not accept again.
test.each([
  ['#field', { key: 'Escape' }, ['close']],
  ['.el-select input', { key: 'Escape', code: 'Escape' }, ['close']],
  ['.el-color-picker', { key: 'Escape', code: 'Escape' }, ['close']],
  ['#field', { key: 'Enter' }, ['accept']],
  ['[role=dialog]', { key: 'Enter' }, ['accept']],
  ['#rows', { key: 'Enter' }, ['accept']],
  ['#search', { key: 'Enter' }, []],
  ['#filter', { key: 'Enter' }, []],
  ['#days', { key: 'Enter' }, []],
  ['#field', { key: 'Enter', repeat: true }, []],
])('in %s, %o tells the host %o', (selector, key, told) => {
  const heard = showForm()
  press(selector, key)
  expect(heard).toEqual(told)
})

// Without a mask the page still gets the 6 but not F5; with a mask it gets neither.
test.each([
  [false, ['6']],
  [true, []],
])('of keys pressed in a modal with mask %s, the page hears %o', (mask, keys) => {
  document.body.innerHTML = '<div id="app"></div>'
  const app = createApp(() => h(BaseModal, { visible: true, mask }))
  app.mount('#app')
  onTestFinished(() => app.unmount())
  const heard: string[] = []
  const hear = ({ key }: KeyboardEvent) => void heard.push(key)
  document.addEventListener('keydown', hear)
  // The document outlives the replaced body, so a listener left on it would hear the keys of later
  // tests.
  onTestFinished(() => document.removeEventListener('keydown', hear))
  press('[role=dialog]', { key: '6' })
  press('[role=dialog]', { key: 'F5' })
  expect(heard).toEqual(keys)
})

test('a field from which Enter was refused keeps the keyboard', () => {
  // The host hears "accept" and leaves the modal open, which is how a refusal looks from here.
  showForm()
  find('#field').focus()
  press('#field', { key: 'Enter' })
  expect(document.activeElement).toBe(find('#field'))
})

test('Escape closes an open list first, and only then the modal', async () => {
  // Fills in the method only where the environment has none, as opening the list may call it.
  HTMLElement.prototype.showPopover ??= () => {}
  const heard = showForm()
  find('#days').click()
  await nextTick()
  expect(find('.dropdown ul')).not.toBeNull()

  press('#days', { key: 'Escape' })
  await nextTick()
  // The first Escape has removed the list and told the host nothing; the second finds no list and
  // reaches the modal.
  expect([find('.dropdown ul'), heard]).toEqual([null, []])
  press('#days', { key: 'Escape' })
  expect(heard).toEqual(['close'])
})

test('Tab never leads to what a mask covers', async () => {
  // The button behind comes after the modal in the document, where Tab would lead next from the
  // last field.
  document.body.innerHTML = '<div id="app"></div><button id="behind"></button>'
  const fields = ['first', 'last'].map((id) => h('input', { id }))
  const app = createApp(() => h(BaseModal, { visible: true, mask: true }, () => fields))
  app.mount('#app')
  onTestFinished(() => app.unmount())
  await nextTick()
  // Makes the listeners older than the coming events, as in showForm.
  vi.setSystemTime(Date.now() + 1000)
  const close = find('[aria-label=关闭]')

  // A dispatched key moves no focus by itself, so any move is the modal's doing. The close button
  // comes first in the circle: Tab leads there from the last field, and Shift with Tab leads back.
  find('#last').focus()
  press('#last', { key: 'Tab' })
  expect(document.activeElement).toBe(close)
  press('[aria-label=关闭]', { key: 'Tab', shiftKey: true })
  expect(document.activeElement).toBe(find('#last'))
})

test('the keys still reach the modal when the pressed button is gone', async () => {
  document.body.innerHTML = '<div id="app"></div>'
  const isListed = ref(true)
  const remove = {
    id: 'remove',
    // The click removes the very button that has the focus, which would leave the keyboard with no
    // element of the modal.
    onClick: () => (isListed.value = false),
    // A browser tells of the lost focus when the element that has it goes.
    onVnodeBeforeUnmount: ({ el }: VNode) =>
      void el!.dispatchEvent(new FocusEvent('focusout', { bubbles: true })),
  }
  const app = createApp(() =>
    h(BaseModal, { visible: true, mask: true }, () => isListed.value && h('button', remove)),
  )
  app.mount('#app')
  onTestFinished(() => app.unmount())
  await nextTick()
  vi.setSystemTime(Date.now() + 1000)
  find('#remove').focus()
  find('#remove').click()
  // The dialog itself takes the focus, though not at once, hence the waiting.
  await vi.waitFor(() => expect(document.activeElement).toBe(find('[role=dialog]')))
})

test('the keyboard finds back to the page through a dialog that has told several things', async () => {
  document.body.innerHTML = '<button id="board"></button><div id="app"></div><div id="page"></div>'
  // How many layers are open: 0 for the page alone, 1 for the modal, 2 for the dialog inside it as
  // well.
  const shown = ref(0)
  const app = createApp(() =>
    h(BaseModal, { visible: shown.value > 0, mask: true }, () => [
      h('button', { id: 'import' }),
      shown.value > 1 && h(ConfirmDialog, { visible: true }, () => h('button', { id: 'choose' })),
    ]),
  )
  app.mount('#page')
  onTestFinished(() => app.unmount())
  async function show(count: number) {
    shown.value = count
    await nextTick()
    await nextTick()
  }

  // In each layer something gets the focus before the next one opens, and that is the place to
  // come back to: board, then import, then choose.
  find('#board').focus()
  await show(1)
  find('#import').focus()
  await show(2)
  // Several rounds, because a box that opens and closes must not make the dialog forget where its
  // own way back leads.
  for (let told = 0; told < 3; told++) {
    find('#choose').focus()
    const box = showMessageBox({})
    // Without this wait the check below could pass although the box had never taken the focus.
    await vi.waitFor(() => expect(document.activeElement!.id).not.toBe('choose'))
    box.close()
    expect(document.activeElement).toBe(find('#choose'))
  }
  // The layers close one at a time, and each hands the focus to the one beneath.
  await show(1)
  expect(document.activeElement).toBe(find('#import'))
  await show(0)
  expect(document.activeElement).toBe(find('#board'))
})
