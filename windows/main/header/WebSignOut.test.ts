// @vitest-environment happy-dom
import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import WebSignOut from './WebSignOut.vue'

vi.mock('vue-router', () => ({ useRouter: () => ({}) }))
vi.mock('../session/endSession', () => ({ signOut: () => {} }))

it('asks outside of the header, which lies below open dialogs, and takes Escape for a no', async () => {
  // The header lies inside #app as in the real window, so the test can tell a question within the
  // header from one beside it.
  document.body.innerHTML = '<div id="app"><header></header></div>'
  // Mounted into the document, because the question is looked up there and its visibility depends
  // on its ancestors.
  const button = mount(WebSignOut, {
    attachTo: 'header',
    global: { stubs: { transition: false } },
  })
  await button.get('[title=退出]').trigger('click')
  const question = document.querySelector('#app [role=dialog]')!
  expect(question.textContent).toContain('确定要退出')
  expect(question.closest('header')).toBeNull()
  expect(question.checkVisibility()).toBe(true)
  // The key is pressed on the footer and bubbles, so the dialog has to hear it from within.
  question
    .querySelector('footer')!
    .dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true }))
  // The dialog closes with a later render, hence the wait.
  await vi.waitFor(() => expect(question.checkVisibility()).toBe(false))
  button.unmount()
})
