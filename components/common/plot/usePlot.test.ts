// @vitest-environment happy-dom
import { mount } from '@vue/test-utils'
import { createPinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { h, reactive, useTemplateRef } from 'vue'
import { usePlot } from './usePlot'

/**
 * Mock factories are lifted above the imports, so the stub they use is hoisted too. An undefined
 * option leads to `clear`, so the stub needs no `setOption`.
 */
const plot = vi.hoisted(() => ({ resize: vi.fn(), clear() {}, dispose() {} }))
vi.mock('./library', () => ({ createPlot: () => plot }))
vi.mock('../useElementSize', () => ({
  useElementSize: () => reactive({ width: 300, height: 200 }),
}))

it('gives a plot that is made in a hidden tab the size that its element had', async () => {
  function setup() {
    usePlot(useTemplateRef('area'), {
      modules: async () => ({ default: [] }),
      option: () => undefined,
    })
    return () => h('div', { ref: 'area' })
  }
  mount({ setup }, { global: { plugins: [createPinia()] } })
  // The plot is made only after two promises have settled, so the call is polled for.
  await vi.waitFor(() => expect(plot.resize).toHaveBeenCalledWith({ width: 300, height: 200 }))
})
