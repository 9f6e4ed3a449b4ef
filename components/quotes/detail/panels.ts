/*
 * Maps panel names to Vue components, so that a page can render a panel that it knows by name
 * alone. Six panels are imported directly and load together with this module; the others are
 * wrapped in defineAsyncComponent, which fetches a panel's code when it is first rendered. The
 * name type is derived from the keys of the map, so a lookup and the map cannot drift apart. The
 * stylesheet is imported for its effect on the page and gives no value.
 */
import { type Component, defineAsyncComponent } from 'vue'
import QuoteSimpleBoard from './list/QuoteSimpleBoard.vue'
import './panelStack.css'
import QuoteForeignExchange from './QuoteForeignExchange.vue'
import QuoteHandicap from './QuoteHandicap.vue'
import QuoteIndexEntrust from './QuoteIndexEntrust.vue'
import QuoteSnapshot from './snapshot/QuoteSnapshot.vue'
import QuoteTick from './tape/QuoteTick.vue'

/** The panels that a page chooses from by name. */
const panels = {
  'quote-handicap': QuoteHandicap,
  'quote-foreign-exchange': QuoteForeignExchange,
  'quote-index-entrust': QuoteIndexEntrust,
  'quote-snapshot': QuoteSnapshot,
  'quote-tick': QuoteTick,
  'quote-simple-board': QuoteSimpleBoard,
  'quote-fund': defineAsyncComponent(() => import('./fund_flow/QuoteFund.vue')),
  'quote-board-basic-panel': defineAsyncComponent(
    () => import('./fundamentals/QuoteBoardBasicPanel.vue'),
  ),
  'quote-board-chips': defineAsyncComponent(() => import('./chips/QuoteBoardChips.vue')),
  'fund-net-value-right': defineAsyncComponent(() => import('./fund/FundNetValueRight.vue')),
  'quote-interbank-avg': defineAsyncComponent(() => import('./rates/QuoteInterbankAvg.vue')),
  'quote-interbank-repo-tick': defineAsyncComponent(
    () => import('./rates/QuoteInterbankRepoTick.vue'),
  ),
  'quote-news-list': defineAsyncComponent(() => import('./news/QuoteNewsList.vue')),
  'quote-relate-fund': defineAsyncComponent(() => import('./related/QuoteRelateFund.vue')),
  'quote-relate-goods': defineAsyncComponent(() => import('./related/QuoteRelateGoods.vue')),
  'quote-relate-stock': defineAsyncComponent(() => import('./related/QuoteRelateStock.vue')),
  'quote-playback': defineAsyncComponent(() => import('./playback/QuotePlayback.vue')),
  'quote-right-futures': defineAsyncComponent(() => import('./distribution/QuoteRightFutures.vue')),
  'quote-relate-board': defineAsyncComponent(() => import('./related/QuoteRelateBoard.vue')),
  'quote-board-table': defineAsyncComponent(() => import('./QuoteBoard.vue')),
  'interbank-bond-quote': defineAsyncComponent(
    () => import('@/components/bond/panels/InterbankBondQuote.vue'),
  ),
  'd-bond-quote': defineAsyncComponent(() => import('@/components/bond/panels/DBondQuote.vue')),
  'bond-forward-bid-offer': defineAsyncComponent(
    () => import('@/components/bond/panels/BondForwardBidOffer.vue'),
  ),
} as const satisfies Record<string, Component>

/**
 * A union of the literal keys, such as 'quote-tick'. It stays that narrow because the map is
 * checked with satisfies; an annotation as Record<string, Component> would widen it to string.
 */
export type PanelName = keyof typeof panels

/**
 * Direct and lazy panels come back as the same type, so a caller renders both alike. The name is
 * checked by the compiler alone: a string cast to PanelName that is no key gives undefined.
 */
export const panelNamed = (name: PanelName): Component => panels[name]
