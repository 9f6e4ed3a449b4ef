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
          // Enough for `getGilCodeMap` to count it as found; the market code then comes out empty.
          getGilcodeByHscode: async () => [{ gilcode: 'x' }],
          getSecurityByGilCode: async (gilCode: string) => [share(gilCode.slice(0, 6))],
        },
      },
      platform: { publish: async () => undefined },
    },
    channel: { publish: vi.fn() },
  }),
}))
const { nextSecurity } = await import('./nextSecurity')
const { jumpToDeepMaterial, jumpToQuoteFromDeepMaterial, openFound } = await import('./jumps')
const { useCommonStore } = await import('../store/common')

it('leads to the quotes of the page in view, once it is the one that was asked for', async () => {
  setActivePinia(createPinia())
  const common = useCommonStore()
  const page = document.body.appendChild(document.createElement('zuf-webview'))
  page.className = 'main-tab-content'
  const show = (code: string) =>
    Object.assign(page, {
      isSealed: true,
      src: `https://research.example/thematic/stock/${code}.SH`,
    })
  show('600519')

  type Found = ReturnType<typeof share> | undefined
  // Each `choose` replaces `end`, so calling it settles the newest look-up only.
  let end!: (found?: Found) => void
  const choose = () =>
    void openFound(new Promise<Found>((resolve) => (end = resolve)), jumpToDeepMaterial)
  choose()
  // Pressed while the choice is still looked up. `subjectOfPage` first waits for that choice and
  // only then reads the address, so it finds 600036 and not the 600519 that was shown when the key
  // was pressed.
  const jump = jumpToQuoteFromDeepMaterial()
  show('600036')
  end(share('600036'))
  await jump
  // The key's own jump is followed as well; this waits until it is no longer coming.
  await nextSecurity.arrived()
  expect(common.stockCodeKey.prod_code).toBe('600036')

  // Where nothing is found, the key meant nothing that is here.
  show('600519')
  choose()
  const vain = jumpToQuoteFromDeepMaterial()
  // Without a security nothing opens, so the earlier jump does not come in front, `arrived`
  // answers false and the page's 600519 is not read.
  end()
  await vain
  await nextSecurity.arrived()
  expect(common.stockCodeKey.prod_code).toBe('600036')
  // What is pressed next, while its code is looked up, is for the quotes.
  void jumpToQuoteFromDeepMaterial()
  // The key's jump is followed at once, before the page's address has been read.
  expect(nextSecurity.isMeant()).toBe(true)
  await nextSecurity.arrived()
  // Nothing was pending this time, so the page itself decides.
  expect(common.stockCodeKey.prod_code).toBe('600519')
})
