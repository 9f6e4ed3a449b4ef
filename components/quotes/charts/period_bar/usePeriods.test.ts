// @vitest-environment happy-dom
import { mount } from '@vue/test-utils'
import { afterEach, expect, test, vi } from 'vitest'
import { defineComponent, h, ref } from 'vue'
import { provideViewActivity } from '@/components/common/viewActivity'
import { Period } from '../hub/periods'
import { samples } from '../samples'
import { usePeriods } from './usePeriods'

/**
 * Collects the handlers that the bars subscribe, so that a test can call them as a key press in a
 * chart would.
 */
const { heard } = vi.hoisted(() => ({ heard: [] as ((count: number) => void)[] }))
vi.mock('@/app_shell/zuf', () => ({
  zuf: fakeZuf({
    api: { sa: { track: vi.fn() } },
    channel: {
      // The topic is ignored, so every subscription made through this channel lands in the list.
      subscribe: (_: string, handler: (count: number) => void) => heard.push(handler),
      unSubscribe: vi.fn(),
    },
  }),
}))
vi.mock('@/market_data/rules', () => ({
  marketRules: { IsCurrencyFund: () => Promise.resolve(false) },
}))
// Emptied in place, because the mocked channel keeps pushing to this same array.
afterEach(() => (heard.length = 0))

/** The period and the numbers of days of a bar, after a chart somewhere has asked for three days. */
function askForDays(security: keyof typeof samples, { isActive }: { isActive: boolean }) {
  const currentType = ref<number>(Period.Minutes)
  const counts: number[] = []
  const Bar = defineComponent({
    setup() {
      usePeriods(
        () => samples[security],
        currentType,
        (count) => counts.push(count),
      )
      return () => null
    },
  })
  // The outer component provides the view's activity, which `usePeriods` in the inner one picks
  // up.
  mount({
    setup() {
      provideViewActivity(() => isActive)
      return () => h(Bar)
    },
  })
  for (const hear of heard) hear(3)
  return [currentType.value, counts]
}

test('the keys of a chart choose the days of its own view, where the security has them', () => {
  // Just the first bar reacts. The second is in a hidden view, and the custom index offers no days
  // side by side, so both keep minutes and report no count.
  expect(askForDays('share', { isActive: true })).toEqual([Period.Days, [3]])
  expect(askForDays('share', { isActive: false })).toEqual([Period.Minutes, []])
  expect(askForDays('customIndex', { isActive: true })).toEqual([Period.Minutes, []])
})
