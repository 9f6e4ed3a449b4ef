// @vitest-environment happy-dom
import { mount } from '@vue/test-utils'
import { h, KeepAlive } from 'vue'
import { afterEach, expect, it, vi } from 'vitest'
import CodeButton from './CodeButton.vue'
import { findFault, receiverFaults } from './faults'
import PasswordForm from './PasswordForm.vue'
import { passwordRows } from './passwordRows'
import TextField from './TextField.vue'
import { useFormRows } from './useFormRows'

// Restoring here, and not at the end of a test, also covers one that stops at a failed expectation
// while its timers are fake.
afterEach(() => vi.useRealTimers())

it.each([
  ['mobile', '', '请输入手机号'],
  ['mobile', '12345678901', '请输入正确的手机号'],
  ['either', 'letters', '请输入正确的手机号'],
  ['either', 'name@', '请输入正确的邮箱'],
  ['either', 'name@example.com', ''],
  ['either', '13800000001', ''],
] as const)('a receiver for %s: "%s" %s', (kind, value, message) => {
  // The context may be null, as no fault of a receiver reads it. The first fault that applies
  // gives the sentence: "letters" has no "@" and is measured as a phone number, "name@" has one
  // and is measured as a mail address.
  expect(findFault(receiverFaults[kind], value, null)).toBe(message)
})

// Each bad value passes the faults listed before the one it is meant for: "Abc-12345" has 9
// characters, one too few, while "Abcdefghij" has 10 but only two kinds of them.
it.each([
  ['', '新密码不能为空'],
  ['Abc-12345', '密码长度需10-18位'],
  ['Abcdefghij', '大写字母、小写字母、数字和特殊符号至少包含3种'],
  ['Account-01', '新密码不允许与用户账号相同'],
  ['Initial-01', '新密码不允许与旧密码相同'],
  ['Abcdefgh12', ''],
])('a new password "%s": %s', (newPassword, message) => {
  const { values, errors, checkAll } = useFormRows(passwordRows(() => 'Account-01'))
  // Assigning into `values` keeps the reactive object that the checks read. The confirmation
  // equals the new password, so that only the latter decides what `checkAll` answers.
  Object.assign(values, { password: 'Initial-01', newPassword, confirmPassword: newPassword })
  // The order in the array matters: `checkAll` fills in the errors, which are read after it.
  expect([checkAll(), errors.newPassword]).toEqual([message === '', message])
})

// A trailing blank counts, since `check` trims only to find out whether there is any text. Two
// blanks alone trim to nothing and are reported as empty, not as different.
it.each([
  ['Abcdefgh12 ', ''],
  ['Abcdefgh12', '两次密码不一致'],
  ['  ', '确认密码不能为空'],
])('a password that ends with a blank, confirmed as "%s": %s', (confirmPassword, message) => {
  const rows = passwordRows(() => 'Account-01')
  const { values, errors, checkLeft, checkAll } = useFormRows(rows)
  Object.assign(values, { password: 'Initial-01', newPassword: 'Abcdefgh12 ', confirmPassword })
  for (const check of [() => checkLeft(rows[2]!), checkAll])
    expect([check(), errors.confirmPassword]).toEqual([message === '', message])
})

it('asks for a code again after a minute, and only if one was sent', async () => {
  vi.useFakeTimers()
  // The first request answers false, every later one true.
  const request = vi.fn(async () => true).mockResolvedValueOnce(false)
  const button = mount(CodeButton, { props: { request } })
  const press = async () => {
    await button.trigger('click')
    // Advancing by nothing still lets the pending promise settle, so that the text read next
    // already reflects the answer.
    await vi.advanceTimersByTimeAsync(0)
    return button.text()
  }
  expect(await press()).toBe('获取验证码')
  expect(await press()).toBe('重新获取 60s')
  await vi.advanceTimersByTimeAsync(59_000)
  // This press falls into the last second, 60 - 59 = 1, and must not send a third request.
  expect(await press()).toBe('重新获取 1s')
  expect(request).toHaveBeenCalledTimes(2)
  await vi.advanceTimersByTimeAsync(1_000)
  expect(button.text()).toBe('重新获取')
  expect(await press()).toBe('重新获取 60s')
})

it('keeps what is typed from the page, but not its commands', async () => {
  const props = { loginName: 'me', changed: async () => '' }
  // Only a form that is attached to the document lets its events bubble up to the listener on the
  // body.
  const form = mount(PasswordForm, { props, attachTo: document.body })
  const heard: string[] = []
  document.body.addEventListener('keydown', ({ key }) => heard.push(key))
  for (const key of ['6', 'Backspace', 'Enter', 'F5', 'Escape'])
    await form.get('input').trigger('keydown', { key })
  expect(heard).toEqual(['F5', 'Escape'])
  form.unmount()
})

it('gives its first field the keyboard each time that a form is shown', async () => {
  const forms = mount(
    ({ shown }: { shown: string }) =>
      h(KeepAlive, () => h(TextField, { key: shown, placeholder: shown, autofocus: true })),
    { props: { shown: 'first' }, attachTo: document.body },
  )
  // "second" is mounted anew, but "first" comes back out of the cache, where mounting hooks do not
  // run again. Both ways must focus the field.
  for (const shown of ['second', 'first']) {
    await forms.setProps({ shown })
    expect(document.activeElement?.getAttribute('placeholder')).toBe(shown)
  }
  forms.unmount()
})

it('keeps the keyboard while its user looks at the password: Enter goes on to sign in', () => {
  const field = mount(TextField, { props: { secret: true } })
  // The default action of a mousedown moves the focus. The event has to be cancelable, or
  // `defaultPrevented` would stay false whatever the handler does.
  const press = new MouseEvent('mousedown', { bubbles: true, cancelable: true })
  field.get('.eye').element.dispatchEvent(press)
  expect(press.defaultPrevented).toBe(true)
})
