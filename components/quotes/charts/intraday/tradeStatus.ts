import type { SnapshotRecord, StockCodeKey } from '@/contract/security'
import { storage } from '@/app_shell/storage/pageStorage'
import { Category, homeShares } from '@/dictionaries/market/productClasses'
import { timeOf } from '@/dictionaries/time/periods'
import { categoryOf } from '../../detail/security'

const STORED_AS = 'chartTradeStatusText'

const texts: Readonly<Partial<Record<string, string>>> = {
  PRETR: '盘前',
  SUSP: '停牌',
  START: '准备开市',
  OCALL: '集合竞价',
  STOPT: '停牌',
  POSMT: '盘后固定交易',
  BREAK: '午间休市',
  TRADE: '连续竞价',
  HALT: '暂停交易',
  ENDTR: '闭市',
}

/** The words for the states of a market; an installation may keep its own. */
export function tradeStatusTexts() {
  const stored = storage.get<typeof texts>(STORED_AS)
  if (!stored) storage.set(STORED_AS, texts)
  return stored ?? texts
}

const CLOSING_AUCTION = 1457
const endInAuction = [...homeShares, Category.HomeIndex]

/** The state of a market. Quotes of shares and their indices still call the auction before the close trading. */
export function tradeStatusOf(
  security: StockCodeKey,
  { trade_status, data_timestamp = 0 }: Partial<SnapshotRecord>,
) {
  const isAuction =
    trade_status === 'TRADE' &&
    timeOf(data_timestamp) >= CLOSING_AUCTION &&
    endInAuction.includes(categoryOf(security))
  return isAuction ? 'OCALL' : trade_status
}
