import type { SnapshotRecord, StockCodeKey } from '@/contract/security'
import type { HistoryTable } from '@/contract/services/market'
import { log } from '@/app_shell/utils/log'
import { isIndex } from '@/dictionaries/identity/securities'
import { sharesPerLot } from '@/dictionaries/market/comparison'
import { IsFutures } from '@/dictionaries/market/keyTests'
import { Category } from '@/dictionaries/market/productClasses'
import {
  IsArbitrageContracts,
  IsCCICFFEX,
  IsInterbankBondIndex,
  IsInterbankRepo,
} from '@/dictionaries/market/recordTests'
import { rowsOf } from '@/dictionaries/series/rowsOf'
import { getInterbankRepoTickData, getTickData } from '@/market_data/history/fetches'
import { categoryOf } from '../../detail/security'
import { mapRows, type DayEntry } from './entries'

const PAGE = 9_000

/** Interbank indices count in lots, and charts divide all volumes by those. */
export const volumeUnit = (security: StockCodeKey, quote: Partial<SnapshotRecord>) =>
  IsInterbankBondIndex(security) ? sharesPerLot(categoryOf(security), quote) : 1

interface TickSource {
  key: string
  security: StockCodeKey
  businessType?: number
}

async function loadPage({ key, security, businessType }: TickSource, start_pos: number) {
  const parameters = { prod_code: key, search_direction: 1, start_pos, data_count: PAGE }
  const { tickData } = IsInterbankRepo(security)
    ? await getInterbankRepoTickData(parameters)
    : await getTickData({ ...parameters, ...(businessType && { business_type: businessType }) })
  return tickData.data.tick
}

/** All trades of the day, page by page from the newest one back. What is there stays when a page fails twice. */
export async function loadTicks(source: TickSource) {
  const { key } = source
  let isPartial = false
  const table = await loadPage(source, 0)
  const pages = [rowsOf(table, key)]
  while (pages[0]!.length === PAGE) {
    const start = pages.length * PAGE
    try {
      const page = await loadPage(source, start).catch(() => loadPage(source, start))
      pages.unshift(rowsOf(page, key))
    } catch (error) {
      log(`Tick图获取Tick接口失败 错误信息：${String(error)}`, 'error')
      isPartial = true
      break
    }
  }
  const whole: HistoryTable = { ...table, [key]: pages.flat() }
  return { table: whole, isPartial }
}

interface TickContext {
  security: StockCodeKey
  YClose: number | undefined
  /** What one contract of a future stands for. */
  multiplier: number
  /** What a unit of the volumes stands for. */
  unit: number
}

/** The turnover of an index or an exchange's spread is that of its members, and says nothing of its own mean. */
const withoutAverage = [isIndex, IsInterbankBondIndex, IsCCICFFEX, IsArbitrageContracts]
export const hasTickAverage = (security: StockCodeKey) =>
  !withoutAverage.some((test) => test(security))

/** Classes whose turnover counts what a contract stands for, which no quote tells, or is none of their price. */
const summedByPrice = new Set<number>([
  Category.ShareOption,
  Category.CommodityOption,
  Category.CommodityPriceIndex,
  Category.CustomArbitrage,
  // The repos of the exchanges: their price is a rate.
  Category.ExchangeBond,
  // Their volume is what the bonds pay back, and their price is that of 100 yuan of it.
  Category.InterbankBond,
  Category.BondForward,
])

type Worth = (price: number, volume: number, amount: number) => number

/** What a trade adds to the sum of which the day's average price is a part; nothing where there is none. */
function worthRule({ security, multiplier }: TickContext): Worth | undefined {
  if (!hasTickAverage(security)) return undefined
  if (summedByPrice.has(categoryOf(security))) return (price, volume) => price * volume
  const unit = IsFutures(security) ? multiplier : 1
  return (_price, _volume, amount) => amount / unit
}

/** One point a trade. */
export function readTicks(table: HistoryTable, key: string, context: TickContext): DayEntry[] {
  const { security, YClose } = context
  const worthOf = worthRule(context)
  const hasOwnAverage = IsInterbankRepo(security)
  const priceName = table.fields.includes('hq_px') ? 'hq_px' : 'last_px'
  const unit = IsCCICFFEX(security) ? 0 : context.unit
  let allVol = 0
  let allAmount = 0
  let worth = 0
  return mapRows(table, key, (read) => {
    const stamp = read('business_time')
    const price = read(priceName)
    const vol = read('business_amount') * unit
    const amount = unit && read('business_balance')
    allVol += vol
    allAmount += amount
    if (worthOf) worth += worthOf(price, vol, amount)
    return {
      time: String(stamp % 1_000_000).padStart(6, '0'),
      date: Math.floor(stamp / 1_000_000),
      price,
      Close: price,
      YClose,
      avprice: hasOwnAverage
        ? read('avg_px') || undefined
        : worthOf && allVol
          ? worth / allVol
          : undefined,
      vol,
      amount,
      position: read('amount'),
      allVol,
      allAmount,
    }
  })
}
