import type { StockCodeKey } from '@/contract/security'

/** Makes an element of the page: its tag, attributes and text. */
export type ElementFactory = (
  tag: string,
  attributes: { class?: string | string[]; title?: string },
  text: string,
) => unknown

/** Draws a cell from its content. */
export type CellRenderer = (element: ElementFactory, cell: { column: never }) => unknown

export type WatchLookup = (security: StockCodeKey) => boolean

export interface WatchedCell extends StockCodeKey {
  name?: string
  money_type?: string
}

export interface BidAskPairCell {
  buy_px: number | string
  sell_px: number | string
  /** "" for a price, " BP" for a spread. */
  unit: string
  buyUpColor?: boolean
  buyDownColor?: boolean
  sellUpColor?: boolean
  sellDownColor?: boolean
}

/** Code and name cells that show the user's watch list in its colour. */
export function watchCells(isWatched: WatchLookup) {
  const colour = (security: WatchedCell) => (isWatched(security) ? 'optional-color' : '')
  const renderWatchCode = (element: ElementFactory, { column }: { column: WatchedCell }) =>
    element('span', { class: colour(column) }, column.display_prod_code ?? column.prod_code)
  const renderWatchName = (element: ElementFactory, { column }: { column: WatchedCell }) => {
    const name = column.name ?? ''
    return element('span', { class: colour(column), title: name }, name)
  }
  const renderMoneyType = (element: ElementFactory, { column }: { column: WatchedCell }) =>
    element('span', { class: colour(column) }, column.money_type ?? '')
  return { renderWatchCode, renderWatchName, renderMoneyType }
}

export type WatchCells = ReturnType<typeof watchCells>

const direction = (up?: boolean, down?: boolean) =>
  [up && 'increase', down && 'decrease'].filter((name) => typeof name === 'string')

/** "7.1230/7.1245", each side in its own colour. */
export const renderBidAskPair = (
  element: ElementFactory,
  { column }: { column: BidAskPairCell },
) => [
  element('span', { class: direction(column.buyUpColor, column.buyDownColor) }, `${column.buy_px}`),
  element('span', {}, '/'),
  element(
    'span',
    { class: direction(column.sellUpColor, column.sellDownColor) },
    `${column.sell_px}`,
  ),
  element('span', {}, column.unit),
]
