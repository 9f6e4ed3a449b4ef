/*
 * Runs useSurface against mocked requests and checks that a refresh looks up the terms again, not
 * just their quotes. The mocked membersByTerm reads the variable terms at each call, so giving it
 * another list between two loads plays the part of securities that come and go.
 */
import { expect, it, vi } from 'vitest'
import { effectScope, ref } from 'vue'
import { optionMarkets } from '@/dictionaries/options/markets'
import { marketList, modelList } from './markets'
import { useSurface } from './useSurface'
import type { SurfaceChoice } from './useSurfaceChoice'

vi.mock('./optionChain', () => ({}))
vi.mock('@/components/common/load/useReachable', () => ({ useReachable: () => () => true }))
let terms = ['1M', '2M']
vi.mock('@/market_data/requests/optionBlocks', () => ({
  membersByTerm: async (blocks: string[]) =>
    terms.map((term) => ({
      term,
      members: blocks.map((block) => ({ prod_code_all: block + term })),
    })),
}))
vi.mock('@/market_data/requests/real', () => ({
  getAllReal: async (keys: string[]) =>
    Object.fromEntries(keys.map((key) => [key, { business_data_grp: [null, { last_px: 5 }] }])),
}))

it('a refresh finds the terms of a new day', async () => {
  const loaded = <T>(data: T) => ({ data: ref(data), state: ref('ready'), reload: vi.fn() })
  const market = marketList.find(({ value }) => value === 'XBFXOPV')!
  const choice = {
    market: ref(market),
    varieties: loaded([]),
    variety: ref({ name: 'USDCNY', value: 'USDCNY_OPT' }),
    axes: loaded(optionMarkets.XBFXOPV.axes),
    swapTenor: ref(),
    kind: ref({ name: '中价', value: 1 }),
    model: ref(modelList[0]),
  } as unknown as SurfaceChoice
  // No component is mounted here, so the scope is what owns the effects that useSurface creates.
  const { surface, refresh } = effectScope().run(() => useSurface(choice))!
  const shown = () => surface.value?.grid?.yList
  // The wait has a second use: refresh does nothing while the state is still loading, so it must
  // not be called before the first grid is there.
  await vi.waitFor(() => expect(shown()).toEqual(['1M', '2M']))
  terms = ['2M', '3M']
  refresh()
  await vi.waitFor(() => expect(shown()).toEqual(['2M', '3M']))
})
