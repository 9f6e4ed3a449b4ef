/*
 * Tests that the usual contracts move on with the market until the user picks some. Requests,
 * topics, storage and view activity are stubbed; a new month is made by changing months and then
 * calling the handlers gathered in topics.
 */
import { createPinia, setActivePinia } from 'pinia'
import { effectScope, nextTick } from 'vue'
import { expect, it, vi } from 'vitest'

/**
 * The stubbed request reads this at each call, so a new value shows up with the next reload.
 */
let months = ['2701', '2702']
vi.mock('@/market_data/requests/members', () => ({
  membersOfMarket: async () =>
    ['3M', ...months].map((month) => ({
      prod_code_all: `CAD.${month}.IQ.XLME`,
      prod_name: month,
      hq_type_code: 'XLME.FC.CA.Q',
    })),
}))
/**
 * vi.mock is moved to the top of the module, so the array its factory uses has to be hoisted as
 * well.
 */
const topics = vi.hoisted(() => [] as ((markets: string[]) => void)[])
vi.mock('@/components/common/useTopic', () => ({
  useTopic: (_: string, handler: (markets: string[]) => void) => topics.push(handler),
}))
vi.mock('@/app_shell/storage/pageStorage', () => ({ storage: new Map() }))
vi.mock('@/app_shell/utils/log', () => ({ log: vi.fn() }))
vi.mock('@/components/common/viewActivity', () => ({ useViewActivity: () => ({ isActive: true }) }))
const { useLmeProducts } = await import('./useLmeProducts')

it('goes on to the next month with the market, until the user chooses months', async () => {
  setActivePinia(createPinia())
  // The scope stands in for a component as the owner of the watchers.
  const { selection, choose } = effectScope().run(useLmeProducts)!
  const shown = () => selection.value.map(({ prod_name }) => prod_name).join(' ')
  await vi.waitFor(() => expect(shown()).toBe('3M 2701'))
  async function beginMonth(...listed: string[]) {
    months = listed
    topics.forEach((tell) => tell(['XLME']))
    await nextTick()
    // Lets the promises of the reload settle before the test looks at the selection.
    await new Promise(setImmediate)
  }
  await beginMonth('2702', '2703')
  expect(shown()).toBe('3M 2702')
  choose('contract', ['2703'])
  await beginMonth('2703', '2704')
  // The usual choice would now be 3M and 2703; the missing 3M shows that the user's choice holds.
  expect(shown()).toBe('2703')
})
