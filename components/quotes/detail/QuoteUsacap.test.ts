// @vitest-environment happy-dom
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import QuoteUsacap from './QuoteUsacap.vue'

/**
 * The mocked panel reads `record` at each get(), so a case has to set it before mounting.
 */
const quote = vi.hoisted(() => ({ record: {} }))
vi.mock('./usePanelQuotes', () => ({ usePanelQuotes: () => ({ get: () => quote.record }) }))
vi.mock('./security', () => ({ priceDecimals: () => 2 }))

const share = { prod_code: 'NVDA', finance_mic: 'XNAS', hq_type_code: 'ES' }
const unchanged = { post_last_px: 112.16, post_change_rate: 0, post_change: 0, post_volume: 980 }

// A price of 0 means none: price, rate and change turn into dashes, though the volume of 0 stays a
// figure. Beside a real price the same zero change is written out. Fields with the prev_ prefix
// fill nothing here.
test.each([
  ['an unchanged price', { trade_section: 3, ...unchanged }, '112.16 0.00% 0.00 980'],
  ['no price', { trade_section: 3, ...unchanged, post_last_px: 0, post_volume: 0 }, '-- -- -- 0'],
  ['the night before', { trade_section: 0, prev_last_px: 112, prev_change: 1 }, '-- -- -- --'],
])('%s outside the opening hours', (_, record, texts) => {
  quote.record = { ...share, ...record }
  const panel = mount(QuoteUsacap, { props: { stockCodeKey: share } })
  expect(
    panel
      .findAll('dd')
      .map((each) => each.text())
      .join(' '),
  ).toBe(texts)
})
