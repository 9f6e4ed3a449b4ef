/*
 * Leads one screen through seven securities and collects the bar period of each. The shared period
 * 2 applies to the last two, while the others fall back to days, 6. That 2 returns afterwards
 * shows that the fallback does not overwrite the choice.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, test } from 'vitest'
import { nextTick, shallowReactive } from 'vue'
import { useChartStore } from '@/app_shell/store/chart'
import { samples } from '../samples'
import { Period } from './periods'
import { useShownChart } from './useShownChart'

test('minutes chosen on any screen wait while a security has days alone', async () => {
  setActivePinia(createPinia())
  useChartStore().periodKlineIntegrated = 2
  const props = shallowReactive({
    stockCodeKey: samples.share,
    currentType: Period.Day,
    featureType: 4,
  })
  const { klinePeriod } = useShownChart(props)
  const periods = []
  for (const name of [
    'rate',
    'gold',
    'fund',
    'repo',
    'currencyIndex',
    'currency',
    'share',
  ] as const) {
    props.stockCodeKey = samples[name]
    // The watcher that hands on the new security runs only by the next tick.
    await nextTick()
    periods.push(klinePeriod.value)
  }
  expect(periods).toEqual([6, 6, 6, 6, 6, 2, 2])
})
