// @vitest-environment happy-dom
import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import LmeDataController from './LmeDataController.vue'

// Vitest moves this call above the imports, so the component gets the stub as soon as it loads.
vi.mock('@/components/common/showAtButton', () => ({ showAtButton: () => ({}) }))

it("asks for a period and goes on showing its host's; disabled, it stays shut", async () => {
  const bar = mount(LmeDataController)
  const captions = () => bar.findAll('.face').map((face) => face.text())
  await bar.findAll('.dropdown')[2]!.trigger('click')
  await bar.find('[title=月线]').trigger('click')
  expect(bar.emitted('changePeriod')).toEqual([[8, '月线']])
  // The click only emits the event: the captions follow the period prop, which nobody has changed
  // yet.
  expect(captions()).toEqual(['日线', '日线', '日线'])

  await bar.setProps({ period: 9, disabled: true })
  await bar.find('.dropdown').trigger('click')
  // Period 9 has no caption among these three, so all the faces are blank.
  expect([bar.find('ul').exists(), captions()]).toEqual([false, ['', '', '']])
})
