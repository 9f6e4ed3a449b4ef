// @vitest-environment happy-dom
import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import WebSignOut from './WebSignOut.vue'

vi.mock('vue-router', () => ({ useRouter: () => ({}) }))
vi.mock('../session/endSession', () => ({ signOut: () => {} }))

it('asks outside of the header, which lies below open dialogs', async () => {
  document.body.innerHTML = '<div id="app"><header></header></div>'
  const button = mount(WebSignOut, { attachTo: 'header' })
  await button.get('[title=退出]').trigger('click')
  const question = document.querySelector('#app [role=dialog]')!
  expect(question.textContent).toContain('确定要退出')
  expect(question.closest('header')).toBeNull()
  button.unmount()
})
