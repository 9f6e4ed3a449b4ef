/*
 * Runs the composable in an effect scope on a new Pinia store and records what it asks of the
 * board. Each case sets the wanted security first, then raises the double-click flag, because the
 * watcher reads the security when the flag rises.
 */
import { createPinia, setActivePinia } from 'pinia'
import { effectScope, nextTick } from 'vue'
import { expect, it, vi } from 'vitest'

vi.mock('@/app_shell/zuf', () => ({ zuf: fakeZuf({ api: {} }) }))
const { useCommonStore } = await import('@/app_shell/store/common')
const { useRelatedSecurity } = await import('./useRelatedSecurity')

const share = (prod_code: string) => ({ prod_code, finance_mic: 'XSHG', hq_type_code: 'ESA.M' })
const list = [share('600000'), share('600519')]

it.each([
  ['selects the security once, in the first list that comes', '600519', [1]],
  ['selects nothing in a later list when the sector does not hold it', '600036', [-1]],
])('%s', async (_, code, expected) => {
  setActivePinia(createPinia())
  const common = useCommonStore()
  const [sortBy, select] = [vi.fn(), vi.fn()]
  const scope = effectScope()
  const findIn = scope.run(() => useRelatedSecurity(sortBy, select))!
  common.relatedPlateCode = share(code)
  common.commitDblclickRelatedPlate(true)
  // The watcher runs before the next flush and not at once, so sorting and the lowered flag show
  // only after a tick.
  await nextTick()
  expect(sortBy).toHaveBeenCalledWith('px_change_rate')
  expect(common.dblclickRelatedPlate).toBe(false)

  // An empty list leaves the wish standing and the second list uses it up, so the third selects
  // nothing, though it holds 600036 at index 0.
  await findIn([])
  await findIn(list)
  await findIn([share('600036'), ...list])
  expect(select.mock.calls.flat()).toEqual(expected)
  scope.stop()
})
