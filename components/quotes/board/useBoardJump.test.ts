/*
 * Opens a board row whose type is empty and checks two moments: right after the call, when a
 * security already counts as meant, and after the wait, when the store holds the type that the
 * faked lookup gives.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { effectScope } from 'vue'

vi.mock('@/app_shell/zuf', () => ({
  zuf: fakeZuf({
    api: {
      fin: { cache: { getHqTypeCode: async () => 'ESA.M' } },
      platform: { publish: async () => undefined },
    },
    channel: { publish: vi.fn(), subscribe: vi.fn(), unSubscribe: vi.fn() },
  }),
}))
const { nextSecurity } = await import('@/app_shell/jumps/nextSecurity')
const { useCommonStore } = await import('@/app_shell/store/common')
const { useBoardJump } = await import('./useBoardJump')

it('has the keys mean a row from its double-click on, though its type is still to be found', async () => {
  setActivePinia(createPinia())
  const row = { prod_code: '600519', finance_mic: 'XSHG', hq_type_code: '', prod_name: '' }
  const jump = effectScope().run(() =>
    useBoardJump({
      quoteId: 'board',
      params: () => ({ name: '白酒' }) as never,
      list: () => [],
      // Takes the way through the quote page; false would end in jumpWithinMarket.
      canDblclickJump: () => true,
      jumping: () => {},
      report: () => {},
    }),
  )!
  // Not awaited yet, so that the next check runs while the type is still pending.
  const opened = jump.open(row as never)
  expect(nextSecurity.isMeant()).toBe(true)
  await opened
  expect(useCommonStore().stockCodeKey).toMatchObject({
    prod_code: '600519',
    hq_type_code: 'ESA.M',
  })
})
