/*
 * Plants a damaged record in a Map that stands in for the page's storage, then checks what
 * restore() makes of it.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { useChartStore } from './chart'

const stored = vi.hoisted(() => new Map<string, unknown>())
vi.mock('../storage/pageStorage', () => ({ storage: stored }))

it('takes the chart settings of earlier starts, and the usual one for what is damaged', () => {
  setActivePinia(createPinia())
  const chart = useChartStore()
  const { mainIndexType, foreignTickDataOptions: usual } = chart
  const foreignTickDataOptions = [null, usual[1]]
  stored.set('chartGlobalAttr', { klineRight: 2, mainIndexType: [null], foreignTickDataOptions })
  chart.restore()
  expect(chart).toMatchObject({ klineRight: 2, mainIndexType })
  // The null entry is dropped and the sound one kept; the three usual series do not come back.
  expect(chart.foreignTickDataOptions).toEqual([usual[1]])
})
