// @vitest-environment happy-dom
import { flushPromises } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'

const opened: unknown[] = []
vi.stubGlobal(
  'zuf',
  fakeZuf({
    api: {
      platform: {
        publish: async (_: string, { code }: { code: string }) =>
          void opened.push([code, useCommonStore().stockCodeKey.prod_code]),
      },
      sa: { track: vi.fn() },
    },
    channel: { publish: vi.fn() },
  }),
)
const { useCommonStore } = await import('@/app_shell/store/common')
const { useQuotesStore } = await import('@/app_shell/store/quotes')
const { useHotKeys } = await import('./useHotKeys')

const share = (prod_code: string) => ({ prod_code, finance_mic: 'XSHG', hq_type_code: 'ESA.M' })

it('leaves the page by Ctrl+M once it shows the security chosen a moment before', async () => {
  setActivePinia(createPinia())
  const common = useCommonStore()
  const press = useHotKeys({
    security: () => common.stockCodeKey,
    arrival: () => undefined,
    chartType: () => 'KLINE',
    period: () => 6,
    charts: () => null,
  })
  useQuotesStore().setMultipleSharesData({ marketData: { items: [share('600036')] } })
  await common.updateStockCodeKey(share('600036'))
  const chosen = common.updateStockCodeKey(share('600519'))
  opened.length = 0
  press(new KeyboardEvent('keydown', { key: 'm', code: 'KeyM', ctrlKey: true }))
  await chosen
  await flushPromises()
  expect(opened.at(-1)).toEqual(['10105', '600519'])
})
