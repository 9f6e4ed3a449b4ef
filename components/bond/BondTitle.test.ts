// @vitest-environment happy-dom
import { shallowMount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { showNameInputBox } from '@/components/common/dialogs/boxes'
import BondTitle from './BondTitle.vue'

// Every export becomes a mock, so the name box opens nothing and only records what it was asked
// with.
vi.mock('@/components/common/dialogs/boxes')

test('offers a template its own name, and a copy the first free one', async () => {
  const tabs = ['全部债券', '组合1', '组合3'].map((name) => ({ name }))
  const title = shallowMount(BondTitle, { props: { tabs, defaultIndex: 1 } })
  const strip = title.findComponent({ name: 'ShrinkTabs' })
  async function menuOf(order: number): Promise<{ name: string; callback: () => void }[]> {
    // The menu is built for the tab that was clicked; awaiting the tick lets it reach the strip's
    // props.
    await strip.vm.$emit('contextmenuTab', { order })
    return strip.props('contextmenuArray')
  }
  const asked = () => vi.mocked(showNameInputBox).mock.lastCall?.[0]

  expect(await menuOf(0)).toEqual([])
  const unsaved = await menuOf(1)
  expect(unsaved.map(({ name }) => name)).toEqual(['重命名', '删除组合'])
  unsaved[0]!.callback()
  // The template's own name is not among the taken ones, so keeping it is no conflict.
  expect(asked()).toMatchObject({ input: '组合1', existsNames: ['全部债券', '组合3'] })

  await title.setProps({ isSaved: true })
  const [, copy] = await menuOf(1)
  copy!.callback()
  // 组合1 and 组合3 are taken, which leaves 2 as the first free number.
  expect(asked()?.input).toBe('组合2')
  // The name that was typed is emitted, not the proposed one.
  asked()!.onOk!('短融')
  expect(title.emitted('copyTemplate')).toEqual([['短融']])
})
