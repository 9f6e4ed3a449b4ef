import { QUOTE } from '@/app_shell/functions/functionCodes'
import { jumpWithinMarket, openView } from '@/app_shell/jumps/jumps'
import { useQuotesStore } from '@/app_shell/store/quotes'
import { useTopic } from '@/components/common/useTopic'
import type { StockCodeKey } from '@/contract/security'
import { keyOf } from '@/dictionaries/identity/securities'
import { Period } from '../charts/hub/periods'
import { keyOfListed, type ListedSecurity, listedUnder } from '../shared/listedSecurity'
import type { BoardReport, BoardRow, QuoteBoardParams } from './params'

export interface BoardJumpOptions {
  quoteId: string
  params: () => QuoteBoardParams
  list: () => readonly ListedSecurity[]
  /** The quote page steps through the board's own list, or else through the security's whole market. */
  canDblclickJump: () => boolean
  jumping: (code: StockCodeKey) => void
  report: (report: BoardReport) => void
}

/** Boards of what banks offer for bonds: the quote page shows the bond's deals. */
const offerBoards = new Set([8011, 8012])

const toDeals = <T extends StockCodeKey>(security: T): T => ({
  ...security,
  prod_code: security.prod_code.replace('.Q', '.T'),
})

const WATCH_LIST = '自选股'

/** The way from a row to the quote page, which then steps through the board's list. */
export function useBoardJump(options: BoardJumpOptions) {
  const { quoteId, params, list } = options
  const isOfferBoard = () => offerBoards.has(params().category ?? -1)

  /** The list as the quote page gets it: with a prefix, that of the second securities. */
  function getCurrProductList(prefix = ''): StockCodeKey[] {
    if (prefix)
      return list()
        .filter((entry) => keyOfListed(entry, prefix))
        .map((entry) => listedUnder(entry, prefix))
    return isOfferBoard() ? list().map(toDeals) : [...list()]
  }

  const marketData = (prefix = '') => ({ name: params().name, items: getCurrProductList(prefix) })

  async function handleDblclick(code: StockCodeKey, prefix = '') {
    if (!options.canDblclickJump()) return jumpWithinMarket(code, Period.Minutes)
    const { name: tabName = '' } = params()
    options.report({
      eventName: 'doubleclick',
      switching_mode: tabName === WATCH_LIST ? WATCH_LIST : '板块切换',
      tabName,
      stock_code: keyOf(code),
    })
    await openView(QUOTE, { security: code, list: marketData(prefix), period: Period.Minutes })
  }

  /** Opens the quote page for a row, or for the second security that it shows. */
  function open(row: BoardRow, prefix = '') {
    const code = listedUnder(row, prefix)
    const wanted = isOfferBoard() ? toDeals(code) : code
    options.jumping(wanted)
    return handleDblclick(wanted, prefix)
  }

  /** For the key of the host: the quote page keeps its period. */
  const openQuotes = (security: StockCodeKey) => openView(QUOTE, { security, list: marketData() })

  useTopic('quotes/setMarketData', (wanted) => {
    if (wanted === quoteId) useQuotesStore().setMarketData(marketData())
  })

  return { open, openQuotes, handleDblclick, getCurrProductList }
}
