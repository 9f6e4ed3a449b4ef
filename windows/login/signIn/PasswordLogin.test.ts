// @vitest-environment happy-dom
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import type { SessionUser } from '@/contract/account'

const userLogin = vi.fn()
const log = vi.fn(async () => undefined)
const kept: Record<string, unknown> = {}
vi.mock('@/app_shell/zuf', () => ({
  zuf: fakeZuf({
    api: {
      user: { userLogin },
      session: { userLogin: async () => undefined },
      logger: { log },
      tool: {
        protect: async (text: string) => [...text].reverse().join(''),
        reveal: async (text: string) => [...text].reverse().join(''),
      },
    },
  }),
}))
vi.mock('@/app_shell/storage/pageStorage', () => ({
  storage: {
    get: (key: string) => kept[key],
    set: (key: string, value: unknown) => void (kept[key] = value),
  },
}))

const { default: PasswordLogin } = await import('./PasswordLogin.vue')
const { renewRememberedPassword } = await import('./rememberedAccounts')

const accepted = { status: 200, data: { userInfo: { userId: '1', loginName: 'ann' } } }
const enter = vi.fn(async () => undefined)

async function open(remembered: object = {}) {
  for (const key of Object.keys(kept)) delete kept[key]
  Object.assign(kept, remembered)
  const form = mount(PasswordLogin, {
    attachTo: document.body,
    props: { allowLogin: false, enter },
    global: { plugins: [createPinia()] },
  })
  await flushPromises()
  const [name, password] = form.findAll('input:not([type="checkbox"])')
  const valueOf = (field = name) => (field!.element as HTMLInputElement).value
  return {
    form,
    type: async (text: string) => {
      await name!.setValue(text)
      await flushPromises()
    },
    /** Name, password, and whether it is remembered and used by itself. */
    shown: () => [
      valueOf(),
      valueOf(password),
      ...form.findAll('.options input').map((box) => (box.element as HTMLInputElement).checked),
    ],
  }
}

const annAndBob = {
  'login.users': [
    { loginName: 'bob', password: 'terces' },
    { loginName: 'ann', password: '' },
  ],
  'login.isAutologin': true,
}

beforeEach(() => {
  userLogin.mockReset().mockResolvedValue(accepted)
  enter.mockClear()
})

it('brings the password of a remembered name, and of no other', async () => {
  const { shown, type } = await open(annAndBob)
  expect(shown()).toEqual(['bob', 'secret', true, true])
  await type('bobb')
  expect(shown()).toEqual(['bobb', '', false, false])
  await type('ann')
  expect(shown()).toEqual(['ann', '', false, false])
  await type('bob')
  expect(shown()).toEqual(['bob', 'secret', true, false])
})

it('passes over what is damaged among the remembered accounts', async () => {
  const { shown, form } = await open({ 'login.users': [null, {}, ...annAndBob['login.users']] })
  expect(shown()).toEqual(['bob', 'secret', true, false])
  await form.get('.arrow').trigger('click')
  expect(form.findAll('.name')).toHaveLength(2)
})

it('lets who types a remembered password replace it, not add to it', async () => {
  await open(annAndBob)
  const { value, selectionStart, selectionEnd } = document.activeElement as HTMLInputElement
  expect([value, selectionStart, selectionEnd]).toEqual(['secret', 0, 6])
})

it('takes Enter or another password right after an account is chosen from the list', async () => {
  const { form } = await open(annAndBob)
  await form.get('.arrow').trigger('click')
  await form.findAll('.name')[1]!.trigger('click')
  expect(document.activeElement).toBe(form.get('[placeholder=请输入密码]').element)
})

it.each([
  ['once the window is shown', {}, 1],
  ['not after the user has signed out', { btnLogout: true }, 0],
])('signs in by itself: %s', async (_, more, calls) => {
  const { form } = await open({ ...annAndBob, ...more })
  expect(userLogin).not.toHaveBeenCalled()
  await form.setProps({ allowLogin: true })
  await flushPromises()
  expect(userLogin).toHaveBeenCalledTimes(calls)
  expect(kept.btnLogout).toBe(false)
})

it('remembers an account first, and its password only if wanted', async () => {
  const { form, type } = await open(annAndBob)
  await form.setProps({ allowLogin: true })
  await flushPromises()
  await type(' ｃa rl ')
  await form.findAll('input')[1]!.setValue('pw')
  await form.trigger('submit')
  await flushPromises()
  expect(userLogin).toHaveBeenLastCalledWith({ loginName: 'carl', password: 'pw' })
  expect(kept['login.users']).toEqual([
    { loginName: 'carl', password: '' },
    { loginName: 'bob', password: 'terces' },
    { loginName: 'ann', password: '' },
  ])
  expect(kept['login.isAutologin']).toBe(false)
})

it('changes nothing when it is refused, and can be tried again', async () => {
  const { form, shown } = await open({ 'login.users': annAndBob['login.users'] })
  await form.setProps({ allowLogin: true })
  userLogin.mockResolvedValueOnce({ status: 50001, message: '账号或密码错误' })
  await form.trigger('submit')
  await flushPromises()
  expect(form.text()).toContain('账号或密码错误')
  const unreachable = () => Promise.reject(new Error('no server list'))
  const unread = async () => ({ error_code: 500, error_info: 'not encrypted for this service' })
  const ofNobody = async () => ({ status: 200, message: 'signed in', data: {} })
  for (const [answer, sentence, reason] of [
    [unreachable, '连接服务器失败，请检查网络', 'no server list'],
    [unread, '服务器无法处理请求，请联系客服', 'not encrypted for this service'],
    [ofNobody, '服务器无法处理请求，请联系客服', 'named no user'],
  ] as const) {
    userLogin.mockImplementationOnce(answer)
    await form.trigger('submit')
    expect(form.text()).not.toContain('服务器')
    await flushPromises()
    expect(form.text()).toContain(sentence)
    expect(log).toHaveBeenLastCalledWith(expect.stringContaining(reason), 'error')
  }
  expect(shown()).toEqual(['bob', 'secret', true, false])
  expect(kept['login.users']).toBe(annAndBob['login.users'])
  expect(enter).not.toHaveBeenCalled()
  expect(form.find('[type="submit"]').attributes('disabled')).toBeUndefined()
})

it('remembers a changed password under the name that the user types', async () => {
  await open(annAndBob)
  const user: SessionUser = { userId: '1', loginName: '138', userName: '', email: 'bob' }
  await renewRememberedPassword(user, 'new')
  expect(kept['login.users']).toEqual([
    { loginName: 'bob', password: 'wen' },
    { loginName: 'ann', password: '' },
  ])
})
