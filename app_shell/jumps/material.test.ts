// @vitest-environment happy-dom
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'

const share = (prod_code: string) => ({
  prod_code,
  finance_mic: 'XSHG',
  hq_type_code: 'ESA.M',
  prod_name: prod_code,
})
vi.mock('../zuf', () => ({
  zuf: fakeZuf({
    api: {
      fin: {
        cache: { getHqTypeCode: async () => 'ESA.M' },
        plate: {
          async getGilcodeByHscode(key: string) {
            if (key.startsWith('600000')) throw new Error('silent')
            return [{ gilcode: '600036.SH', secucategoryone: 310000 }]
          },
          getSecurityByGilCode: async (gilCode: string) => [share(gilCode.slice(0, 6))],
        },
      },
      platform: { publish: async () => undefined },
    },
    channel: { publish: vi.fn() },
  }),
}))
const { endMaterialLoad, jumpToDeepMaterial, jumpToQuoteFromDeepMaterial } = await import('./jumps')
const { useCommonStore } = await import('../store/common')

it('leads to the quotes of the company whose material still loads, then to those of the page', async () => {
  setActivePinia(createPinia())
  const page = document.body.appendChild(document.createElement('zuf-webview'))
  page.className = 'main-tab-content'
  Object.assign(page, { isSealed: true, src: 'https://research.example/thematic/stock/600519.SH' })
  await jumpToDeepMaterial(share('600036'))
  await jumpToQuoteFromDeepMaterial()
  expect(useCommonStore().stockCodeKey.prod_code).toBe('600036')
  endMaterialLoad()
  await jumpToQuoteFromDeepMaterial()
  expect(useCommonStore().stockCodeKey.prod_code).toBe('600519')

  // Nothing loads for this one: the page in view stays that of the company before.
  await expect(jumpToDeepMaterial(share('600000'))).rejects.toThrow('silent')
  await jumpToQuoteFromDeepMaterial()
  expect(useCommonStore().stockCodeKey.prod_code).toBe('600519')
})
