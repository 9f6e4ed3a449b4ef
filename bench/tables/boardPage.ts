/*
 * Opens one kind of table at a time in `#app` over a made-up market and drives it with trades or a
 * change of order, for a bench outside to time. Each opener wraps its table in a `Board`, and
 * `bench` works through that interface alone, so the kinds get the same treatment. `bench.open`
 * must come first: it closes the last board and fills the market before it mounts the next,
 * because openers read `shares` as they start. `trade` then changes the market and pushes the
 * result to the board.
 */
import { createPinia } from 'pinia'
import { createApp, h, type Component, type VNode } from 'vue'
import { createTranslation } from '@/app_shell/texts/translation'
import { keyOfShare, openMarket, type Share, shares, trade } from './boardHost'
import '@/components/common/styles/index.css'
import { ListKind, type QuoteBoardParams } from '@/components/quotes/board/params'
import QuoteBoardTable from '@/components/quotes/board/QuoteBoardTable.vue'
import type { LiveColumn } from '@/components/quotes/live_table/columns'
import LiveTable from '@/components/quotes/live_table/LiveTable.vue'
import type { StockCodeKey } from '@/contract/security'
import { findBoardSet } from '@/dictionaries/fields/boardSets'
import { changeChineseUnit } from '@/dictionaries/format/numbers'
import { SNAPSHOTS } from '@/market_data/live/types'
import { deliver } from '@/market_data/live/wantedCodes'
import VyrCnyOptions from '@/views/fx_options/VyrCnyOptions.vue'
import VyrInterestRateBoundScreen from '@/views/otc_options/VyrInterestRateBoundScreen.vue'
import VyrViewRanking from '@/views/ranking/VyrViewRanking.vue'
import { inBursts } from './pace'
import { colourOf, openRival } from './rival'
import { serveVolatilities } from './volatilityHost'

/** The page in which `board.ts` measures; it calls these functions. */

const app = document.querySelector<HTMLElement>('#app')!

/** Members of an index: a number, code, name and 17 figures. */
const MEMBERS = 1026
/**
 * The live table and the rival grid build their columns from these, so they match the board, which
 * gets the same set number as its category.
 */
const fields = findBoardSet(MEMBERS).fields

interface Board {
  /** Takes a share's next trade. */
  push: (id: number, share: Share) => void
  /** After the trades of one moment. */
  pushed: () => void
  /**
   * Only our board and the rival grid have one; `bench.sort` fails on the others.
   */
  sort?: () => void
  /** The shares in sight, where they are not the first ones. */
  shown?: () => number[]
  /**
   * Selects the row whose text tells `bench.sort` that the order has changed.
   */
  firstRow: string
  close: () => void
}

const securities = () =>
  shares.map(({ prod_code, prod_name }) => ({
    prod_code: String(prod_code),
    prod_name: String(prod_name),
    finance_mic: 'XSHG',
    hq_type_code: 'ESA.M',
  }))

function mount(render: () => VNode): Board {
  const page = createApp(render)
  page.use(createPinia()).use(createTranslation('zh'))
  page.mount(app)
  return {
    // Goes in where live quotes arrive. The full code is added because a share of the market
    // carries only its bare number.
    push: (id, share) =>
      deliver(SNAPSHOTS, keyOfShare(id), { ...share, prod_code_all: keyOfShare(id) }),
    // Nothing is left to do here, as each push has been delivered on its own.
    pushed: () => {},
    firstRow: '.grid-row:first-child',
    close: () => page.unmount(),
  }
}

function openOurs(): Board {
  const params: QuoteBoardParams = {
    type: ListKind.Explicit,
    category: MEMBERS,
    blockCode: securities(),
    selectedRowId: 0,
  }
  const sort = () => app.querySelector<HTMLElement>('.px_change_rate')!.click()
  return { ...mount(() => h(QuoteBoardTable, { params })), sort }
}

const watched = new Set(['px_change_rate', 'last_px', 'px_change'])
const prices = new Set(['last_px', 'open_px', 'high_px', 'low_px'])

const amounts = new Set([
  'business_amount',
  'business_balance',
  'market_value',
  'circulation_value',
])

/** The board's columns, written and coloured alike. */
function openLiveTable(): Board {
  // The order of the tests matters: `last_px` is in both sets and must get the previous close as
  // its base, while `px_change` falls through to 0.
  const columns = fields.map(({ id, name }): LiveColumn<StockCodeKey> => ({
    id,
    name,
    format: amounts.has(id) ? 'amount' : undefined,
    base: prices.has(id) ? 'preclose_px' : watched.has(id) ? 0 : undefined,
  }))
  const rows = securities()
  return mount(() => h(LiveTable<StockCodeKey>, { rows, columns }))
}

function openRankings(): Board {
  // The ranks decide which shares are in sight, so their numbers are read back from the code
  // cells: 600012 gives share 12, the reverse of `keyOfShare`.
  const codes = () => app.querySelectorAll('.grid-cell:nth-child(2)')
  const shown = () => Array.from(codes(), (cell) => Number(cell.textContent) - 600_000)
  return { ...mount(() => h(VyrViewRanking, { style: 'height: 100%' })), shown }
}

function openVolatilities(view: Component, terms: number): Board {
  // The server must stand before the view is mounted, since the view's requests fill `keys`.
  // `push` and `shown` come after the spread to replace those of `mount`.
  const { keys, quoteOf } = serveVolatilities(terms)
  return {
    ...mount(() => h(view, { style: 'height: 100vh' })),
    shown: () => [...keys.keys()],
    // The traded share is ignored; the id is a place in `keys`. While `keys` is still empty,
    // `bench.trade` falls back to plain row numbers, which have no key here and are skipped.
    push: (id) => keys[id] && deliver(SNAPSHOTS, keys[id], quoteOf(keys[id])),
  }
}

const write = (value: unknown) => {
  const written = typeof value === 'number' ? changeChineseUnit(value) : value
  return typeof written === 'number' ? written.toFixed(2) : String(written)
}

function openGrid(): Board {
  const { grid, put, apply } = openRival<Share>(app, {
    rowData: [...shares],
    headerHeight: 24,
    // Updates find their row by this id, so it must stay the same from trade to trade.
    getRowId: ({ data }: { data: Share }) => String(data.prod_code),
    columnDefs: fields.map(({ id, name }) => ({
      headerName: name,
      width: 80,
      ...(id === 'index' ? { valueGetter: 'node.rowIndex + 1' } : { field: id }),
      valueFormatter: ({ value }: { value: unknown }) => write(value),
      // Prices are coloured against 12, the close of every share in `boardHost.ts`: 11.5 gives
      // -0.5 and so `decrease`. Other figures go by their own sign.
      cellClass: ({ value }: { value: number }) => colourOf(prices.has(id) ? value - 12 : value),
      enableCellChangeFlash: watched.has(id),
      pinned: ['index', 'prod_code', 'prod_name'].includes(id) ? 'left' : undefined,
    })),
  })
  return {
    push: put,
    pushed: apply,
    sort: () => grid.applyColumnState({ state: [{ colId: 'px_change_rate', sort: 'desc' }] }),
    firstRow: '[row-index="0"]',
    close: () => grid.destroy(),
  }
}

const boards = {
  devuzud: openOurs,
  'live table': openLiveTable,
  rankings: openRankings,
  caps: () => openVolatilities(VyrInterestRateBoundScreen, 10),
  'cny options': () => openVolatilities(VyrCnyOptions, 12),
  'ag-grid-community': openGrid,
}
let board: Board | undefined

const textOf = (selector: string) => app.querySelector(selector)?.textContent

export const bench = {
  open(name: keyof typeof boards, rows: number) {
    board?.close()
    app.replaceChildren()
    openMarket(rows)
    board = boards[name]()
  },

  /** Lets so many of the shares in sight trade a second. */
  async trade(tradesPerSecond: number, seconds: number, inSight: number) {
    let shown: number[] | undefined
    await inBursts(tradesPerSecond, seconds, (tick, trades) => {
      // Read anew every 25 bursts, half a second at 20 ms each, as reading the page at each burst
      // would add to the time measured.
      if (tick % 25 === 0) shown = board!.shown?.()
      for (const count of trades) {
        // Steps of 11 scatter the trades: with 42 in sight, counts 0 to 4 hit rows 0, 11, 22, 33
        // and 2. No number may reach the count of shares, or `trade` finds none.
        const id = shown?.[(count * 11) % shown.length] ?? (count * 11) % inSight
        board!.push(id, trade(id, count + tick))
      }
      board!.pushed()
    })
  },

  /** Milliseconds from the wish for another order until another row stands first. */
  async sort() {
    const { sort, firstRow } = board!
    const before = textOf(firstRow)
    const start = performance.now()
    sort!()
    // Looks once a frame, so the result is no finer than that. An order that leaves the first
    // row's text as it was would never end the wait.
    while (textOf(firstRow) === before) await new Promise(requestAnimationFrame)
    return performance.now() - start
  },
}

// Code sent by `page.evaluate` runs in the global scope and can't see a module's exports.
Object.assign(globalThis, { bench })
