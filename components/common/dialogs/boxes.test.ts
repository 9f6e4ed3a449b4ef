// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { showConfirmBox, showMessageBox, showNameInputBox, showTip } from './boxes'

beforeEach(() => {
  vi.useFakeTimers()
  // Boxes are appended to #app, so a new root also removes any that an earlier test left open.
  document.body.innerHTML = '<div id="app"></div>'
})
afterEach(() => vi.useRealTimers())

/**
 * Looked up at each call, because the root is replaced before each test.
 */
const app = () => document.querySelector('#app')!
const buttons = () => [...app().querySelectorAll<HTMLElement>('.el-button')]
/**
 * The label must match as a whole, so a button that still counts, such as "确定 (2s)", is not found
 * and the press throws.
 */
const press = (label: string) =>
  buttons()
    .find(({ textContent }) => textContent!.trim() === label)!
    .click()

test('a counting message closes after its last second and calls back once', async () => {
  const ok = vi.fn()
  showMessageBox({ message: '当前日期无数据', time: 2, ok })
  expect(buttons()[0]!.textContent).toContain('确定 (2s)')
  vi.advanceTimersByTime(1000)
  // The clock has moved on, but Vue writes the new label only in its next flush.
  await nextTick()
  expect(buttons()[0]!.textContent).toContain('确定 (1s)')
  // Far more than the second that is left: a timer still running after the box closed would call
  // ok again.
  vi.advanceTimersByTime(5000)
  expect(app().children).toHaveLength(0)
  expect(ok).toHaveBeenCalledOnce()
})

test('a message closed early does not call back again when its time is over', () => {
  const ok = vi.fn()
  const box = showMessageBox({ time: 3, ok })
  app().querySelector<HTMLElement>('[aria-label="关闭"]')!.click()
  // The element has left the page by now, so this second close returns before it reaches the
  // callback.
  box.close()
  vi.advanceTimersByTime(5000)
  expect(ok).toHaveBeenCalledOnce()
})

test('a question can be taken back', () => {
  const onOk = vi.fn()
  showConfirmBox({ message: '确定删除当前组合吗？', onOk })
  press('取消')
  // No wait is needed here: the box is taken off the page within the click itself.
  expect([app().children.length, onOk.mock.calls.length]).toEqual([0, 0])
  showConfirmBox({ message: '确定删除当前组合吗？', onOk })
  press('确定')
  expect([app().children.length, onOk.mock.calls.length]).toEqual([0, 1])
})

// Without the type "confirm" there is one button, and showTip hands on no ok, so pressing it
// answers nobody.
test.each([
  ['confirm', '确定', ['ok']],
  ['confirm', '取消', ['cancel']],
  ['', '确定', []],
])('a tip of the type "%s" answers %s', (type, label, expected) => {
  const calls: string[] = []
  showTip(
    { type, tip: '是否退出？' },
    () => calls.push('ok'),
    () => calls.push('cancel'),
  )
  expect(buttons()).toHaveLength(type ? 2 : 1)
  press(label)
  expect([app().children.length, calls]).toEqual([0, expected])
})

// Blanks alone count as no name, and a name that exists already gets a reason of its own.
test.each([
  ['', '请输入模板名称'],
  ['  ', '请输入模板名称'],
  ['组合1', '该名字已存在，请输入其他名称'],
])('the name "%s" is refused', async (input, reason) => {
  const onOk = vi.fn()
  showNameInputBox({ existsNames: ['组合1'], onOk })
  const field = app().querySelector('input')!
  field.value = input
  // Setting the value from a script fires no event, so the box would not learn of the text without
  // this one.
  field.dispatchEvent(new Event('input'))
  app().querySelector('form')!.dispatchEvent(new Event('submit'))
  await nextTick()
  expect(app().querySelector('form p')!.textContent).toBe(reason)
  expect(onOk).not.toHaveBeenCalled()
})

test('a name of full length is taken, with a hint', async () => {
  const onOk = vi.fn()
  showNameInputBox({ onOk })
  const field = app().querySelector('input')!
  // Exactly the limit of 20: the hint appears, yet submitting still passes the name on and closes
  // the box.
  field.value = '一'.repeat(20)
  field.dispatchEvent(new Event('input'))
  await nextTick()
  expect(app().querySelector('form p')!.textContent).toBe('最多允许输入20个字符')
  app().querySelector('form')!.dispatchEvent(new Event('submit'))
  expect(onOk).toHaveBeenCalledWith('一'.repeat(20))
  expect(app().children).toHaveLength(0)
})

async function pressKey(key: string) {
  // Lets pending ticks and due timers run first, so that a box just shown has taken the focus and
  // the key goes to it.
  await vi.advanceTimersByTimeAsync(0)
  document.activeElement!.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }))
}

/**
 * Stands beside #app rather than in it, so closing a box cannot remove the element that should get
 * the keyboard back.
 */
function focusBoard() {
  const board = document.body.appendChild(document.createElement('button'))
  board.focus()
  return board
}

test.each([
  ['Enter', 1],
  ['Escape', 0],
])('%s answers a question, and the keyboard is back where it was', async (key, agreements) => {
  const board = focusBoard()
  const onOk = vi.fn()
  showConfirmBox({ message: '是否重试？', onOk })
  await pressKey(key)
  expect([app().children.length, onOk.mock.calls.length]).toEqual([0, agreements])
  expect(document.activeElement).toBe(board)
})

test('the keyboard finds back also when the box below has gone first', async () => {
  const board = focusBoard()
  const below = showMessageBox({})
  await vi.advanceTimersByTimeAsync(0)
  showMessageBox({})
  await vi.advanceTimersByTimeAsync(0)
  // The upper box was opened over this one, so the nearest place to return to is gone when Enter
  // closes it, and the board behind must be found instead.
  below.close()
  await pressKey('Enter')
  expect(app().children).toHaveLength(0)
  expect(document.activeElement).toBe(board)
})
