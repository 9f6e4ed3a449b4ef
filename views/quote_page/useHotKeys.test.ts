// @vitest-environment happy-dom
import { flushPromises } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'

/**
 * Set when `getGilcodeByHscode` is called, so it can be used only after F9 has been pressed.
 */
let answer: (mapping: object[]) => void
const publish = vi.fn(async (_topic: string, _tab: { jump: number }) => undefined)
const getGilcodeByHscode = () => new Promise((resolve) => (answer = resolve))
vi.mock('@/app_shell/zuf', () => ({
  zuf: fakeZuf({
    api: {
      fin: { plate: { getGilcodeByHscode } },
      platform: { publish },
      sa: { track: async () => undefined },
    },
  }),
}))
/**
 * Has to come after the constants above: loading this module runs the mock's factory, which reads
 * them.
 */
const { useHotKeys } = await import('./useHotKeys')

it('stays with the chart that F5 has changed while material was looked up', async () => {
  setActivePinia(createPinia())
  const pressF5 = vi.fn()
  const press = useHotKeys({
    security: () => ({ prod_code: '600519', finance_mic: 'XSHG', hq_type_code: 'ESA.M' }),
    chartType: () => 'TREND',
    period: () => 6,
    charts: () => ({ pressF5, pressF8() {} }),
  })
  // Both keys are pressed before the lookup is answered, so the material is asked for first and
  // opens last.
  for (const key of ['F9', 'F5']) press(new KeyboardEvent('keydown', { key }))
  answer([{ gilcode: '600519.SH', secucategoryone: 110000, secucategorytwo: 1, secuMarket: 83 }])
  await flushPromises()
  expect(pressF5).toHaveBeenCalledOnce()
  const [quotes, material] = publish.mock.calls.map(([, tab]) => tab)
  expect([quotes, material]).toMatchObject([{ code: '10100' }, { code: 'MBQ10002-F9' }])
  // The material is published second, yet has to carry the lower `jump`, because F9 came before
  // F5.
  expect(material!.jump).toBeLessThan(quotes!.jump)
})
