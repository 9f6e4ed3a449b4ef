/*
 * Turns the quotes of the dollar against the yuan, offshore and onshore, into texts, colours and
 * table rows. Quotes come from the props or from the live feed through `useShoreQuotes`. Prices
 * and changes first become figures, a text with a colour, and `row` then lays figures out as
 * cells. Formatting is kept apart from fetching, so `shoreRows` can be called with plain records,
 * and a missing quote still yields a full set of rows.
 */
import { Side, sideFigure, sidePrice } from '@/components/quotes/detail/fx/sides'
import { usePanelQuotes } from '@/components/quotes/detail/usePanelQuotes'
import type { SnapshotRecord } from '@/contract/security'
import type { BidAskPairCell } from '@/dictionaries/fields/cells'
import { handleColor, NO_TEXT } from '@/dictionaries/format/fields'
import { formatNumberByPrecision } from '@/dictionaries/format/numbers'
import { pipsBetween } from '@/dictionaries/market/shoreSpreads'
import { bidChange, bidChangeRate } from './bids'

export const OFFSHORE = 'USDCNH.ZIVE.RDNQ'
export const ONSHORE = 'USDCNY.Q.FXCFES'

type Quote = SnapshotRecord | undefined

export interface ShoreProps {
  /** Quotes by their keys, for a page without a quote server. */
  quotes?: Readonly<Record<string, SnapshotRecord>>
}

/**
 * Quotes in the props win, and the live side is then given no keys. Pass `props` whole: both
 * functions read it at each call, so a later change of `quotes` is noticed.
 */
export function useShoreQuotes(keys: readonly string[], props: ShoreProps) {
  const live = usePanelQuotes(() => (props.quotes ? undefined : keys))
  return (key: string): Quote => (props.quotes ? props.quotes[key] : live.get(key))
}

interface Figure {
  text: string
  color?: string
}

export const priceFigure = (quote: Quote, field: string, side: Side = Side.Buy): Figure =>
  sideFigure(quote, side, sidePrice(quote, side, field))

/** Coloured by its sign, as it is written. */
export function changeFigure(change: number | undefined, decimals = 4, unit = ''): Figure {
  // A missing change has no colour, unlike a zero, which is written and coloured as a number.
  if (change === undefined) return { text: NO_TEXT }
  const text = formatNumberByPrecision(change, decimals)
  // The colour comes from the rounded text before the unit is added: -0.00001 at 4 decimals is
  // written 0.0000 and counts as flat.
  return { text: text + unit, color: handleColor('px_change', text) }
}

/**
 * The cell wants two flags for each side. A flat or missing figure sets neither.
 */
const bidAndAsk = (bid: Figure, ask: Figure, unit = ''): BidAskPairCell => ({
  buy_px: bid.text,
  sell_px: ask.text,
  unit,
  buyUpColor: bid.color === 'increase',
  buyDownColor: bid.color === 'decrease',
  sellUpColor: ask.color === 'increase',
  sellDownColor: ask.color === 'decrease',
})

/**
 * The order of the cells is the order of the columns: code, name, the pair of prices, then the
 * figures.
 */
const row = (code: string, name: string, prices: BidAskPairCell, figures: Figure[]) => [
  { content: code },
  { content: name },
  { content: prices },
  ...figures.map(({ text, color }) => ({ content: text, class: color })),
]

/**
 * Without a quote `tick_size` is undefined, so `changeFigure` falls back to its 4 decimals.
 */
const shoreRow = (code: string, name: string, quote: Quote) =>
  row(
    code,
    name,
    bidAndAsk(priceFigure(quote, 'last_px'), priceFigure(quote, 'last_px', Side.Sell)),
    [
      changeFigure(bidChange(quote), quote?.tick_size),
      changeFigure(bidChangeRate(quote), 2, '%'),
      priceFigure(quote, 'high_px'),
      priceFigure(quote, 'low_px'),
    ],
  )

/** The dollar on both shores, and below them onshore less offshore. */
export function shoreRows(offshore: Quote, onshore: Quote) {
  // Onshore goes first, so a positive result means that the dollar costs more there. `??` replaces
  // just a missing result, so a spread of 0 is still written as 0.
  function spread(side: Side): Figure {
    const shown = (quote: Quote) => ({ price: sidePrice(quote, side), decimals: quote?.tick_size })
    const points = pipsBetween(shown(onshore), shown(offshore))
    return { text: String(points ?? NO_TEXT), color: changeFigure(points).color }
  }
  // One quote is enough to show the unit, even though a spread needs both.
  const spreads = bidAndAsk(spread(Side.Buy), spread(Side.Sell), (offshore ?? onshore) ? ' BP' : '')
  return [
    shoreRow('USDCNH', '美元对离岸人民币', offshore),
    shoreRow('USDCNY', '美元对在岸人民币', onshore),
    row(
      'CNY-CNH',
      '在岸离岸价差',
      spreads,
      Array.from({ length: 4 }, () => ({ text: NO_TEXT })),
    ),
  ]
}
