// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest'
import { h, render } from 'vue'
import type { StripRules } from './templates'
import TemplateStrip from './TemplateStrip.vue'

/**
 * One object serves as the whole mocked module, so the component and the assertions share the same
 * two spies.
 */
const boxes = vi.hoisted(() => ({ showMessageBox: vi.fn(), showNameInputBox: vi.fn() }))
vi.mock('@/components/common/dialogs/boxes', () => boxes)
afterEach(() => void vi.clearAllMocks())

/**
 * Mounts the strip, presses its button for a new template and confirms the name box with the name
 * already in it. Returns the arguments of all create events in one flat list.
 */
function pressCreate(names: string[], more: Partial<StripRules> = {}) {
  const root = document.createElement('div')
  const rules = { copyButton: '复制', copyTitle: '复制为', limitMessage: '已满', ...more }
  const onCreate = vi.fn()
  render(
    h(TemplateStrip, { tabs: names.map((name) => ({ name })), current: 0, rules, onCreate }),
    root,
  )
  root.querySelector<HTMLElement>('[aria-label=新建]')!.click()
  // No call means that no name was asked for, and then nothing is confirmed. This relies on the
  // spies being cleared after each test.
  const [box] = boxes.showNameInputBox.mock.lastCall ?? []
  box?.onOk(box.input)
  return onCreate.mock.calls.flat()
}

test('a new template is offered the first name that is free', () => {
  expect(pressCreate(['模板1', '模板3'])).toEqual(['模板2'])
})

test.each([
  ['before', true, 0],
  ['after', false, 1],
])('a 21st is refused %s its name is asked for', (_when, checksLimitFirst, questions) => {
  // Twenty names are exactly `MOST_TEMPLATES`, so one more is too many.
  const names = Array.from({ length: 20 }, (_, i) => String(i))
  expect(pressCreate(names, { checksLimitFirst })).toEqual([])
  expect(boxes.showNameInputBox).toHaveBeenCalledTimes(questions)
  expect(boxes.showMessageBox.mock.calls).toEqual([[{ message: '已满', time: 5 }]])
})
