/*
 * Subscribes to live quotes and hands each push on in one of two forms. For the home page, a push
 * is converted to a flat record: its market is cut out of its codes, interbank prices are merged
 * in, fields are renamed, and a few values are then set separately. For the spreadsheet add-in it
 * is only copied. The price precisions are shared by all subscriptions of the page.
 */
import type { SnapshotRecord } from '@/contract/security'
import { IsForeignCurrency } from '@/dictionaries/market/keyTests'
import {
  IsInterbankBond,
  IsInterbankRate,
  IsInterbankRepo,
} from '@/dictionaries/market/recordTests'
import { isPrice, percentOf } from '@/dictionaries/market/values'
import { zuf } from '../zuf'

/** A quote as the home page reads it. */
export type PageSnapshot = Record<string, unknown>

/** The fields that travel under another name and otherwise unchanged. */
const fields = {
  ChangePct: 'px_change_rate',
  LastPrice: 'last_px',
  Change: 'px_change',
  TotalBalance: 'business_balance',
  TotalAmount: 'business_amount',
  TurnoverRatio: 'turnover_ratio',
  VolRatio: 'vol_ratio',
  ChangePctMin5: 'min5_chgpct',
  MarketValue: 'market_value',
  CirculationValue: 'circulation_value',
  TTMPE: 'ttm_pe_rate',
  PB: 'dyn_pb_rate',
  Amplitude: 'amplitude',
}

const without = (text: string, start: string) =>
  text.startsWith(start) ? text.slice(start.length) : text

const decimals = new Map<string, unknown>()

/** The first quote of a security decides for as long as the page lives. */
function pagePricePrecision(key: string, market: string, snapshot: SnapshotRecord) {
  // A falsy precision, such as 0 or a missing tick_size, does not count as decided and is worked
  // out again at the next quote.
  if (!decimals.get(key)) {
    const precision =
      market === 'FXCFES' || market === 'RDNQ'
        ? snapshot.tick_size
        : market === 'OF'
          ? 4
          : (zuf.api.fin.cache.getMarketSummary(snapshot.hq_type_code)?.px_precision ?? 2)
    decimals.set(key, precision)
  }
  return decimals.get(key)
}

type BusinessGroups = Record<number, Record<string, unknown>> | undefined

/** Interbank quotes keep their prices apart for each kind of business. */
function withBusinessPrices(snapshot: SnapshotRecord, group: 1 | 2): SnapshotRecord {
  // The group's fields win over those of the same name in the quote. Without such a group the copy
  // equals the quote; the push itself is never changed.
  const merged = { ...snapshot, ...(snapshot.business_data_grp as BusinessGroups)?.[group] }
  const { last_px, business_final_px: final } = merged as SnapshotRecord
  // The change must fit the merged prices: 10.5 after a final price of 10 gives 0.5.
  if (isPrice(last_px) && isPrice(final)) {
    merged.px_change = last_px - final
    merged.px_change_rate = percentOf(last_px - final, final)
  }
  return merged as SnapshotRecord
}

/**
 * "9.9,100,1,0" gives the text "9.9"; an empty text or a missing group gives null.
 */
const firstOf = (group: unknown) => (typeof group === 'string' && group.split(',')[0]) || null

function toPageSnapshot(push: SnapshotRecord): PageSnapshot {
  const key = String(push.prod_code_all)
  // "600000.XSHG" without "600000." leaves "XSHG", which in turn shortens "XSHG.ESA.M" to "ESA.M"
  // for the tests below.
  const finance_mic = without(key, `${push.prod_code}.`)
  const security = { finance_mic, hq_type_code: without(push.hq_type_code, `${finance_mic}.`) }
  const isBond = IsInterbankBond(security)
  const isRate = IsInterbankRate(security) || IsInterbankRepo(security)
  const snapshot = isBond || isRate ? withBusinessPrices(push, isBond ? 2 : 1) : push
  const closesApart = isBond || IsForeignCurrency(security)
  // The other close is read from the push, so a business group cannot replace it.
  const close = closesApart ? snapshot.business_final_px : push.preclose_px

  const page: PageSnapshot = {
    ProdCode: push.prod_code,
    MarketCode: finance_mic || null,
    Name: push.prod_name ?? null,
  }
  for (const [name, field] of Object.entries(fields)) page[name] = snapshot[field] ?? null
  const hand = push.shares_per_hand
  // Runs after the loop because it overwrites the copied amount: 1000 at 100 per hand becomes 10.
  if (isPrice(hand) && isPrice(snapshot.business_amount))
    page.TotalAmount = snapshot.business_amount / hand
  return Object.assign(page, {
    BuyPrice: firstOf(snapshot.bid_grp),
    SellPrice: firstOf(snapshot.offer_grp),
    OpenPrice: snapshot.open_px ?? null,
    HighPrice: snapshot.high_px ?? null,
    LowPrice: snapshot.low_px ?? null,
    PreClose: isPrice(close) ? close : null,
    PricePrecision: pagePricePrecision(key, finance_mic, push),
  })
}

/** Live quotes in the form of the home page. The answer tells how to end them. */
export const getSubscribeSnapshot = (keys: string[], callback: (page: PageSnapshot) => void) =>
  zuf.api.fin.subscribe({ data: keys }, (push) => callback(toPageSnapshot(push)))

/** Quotes as they come, with the fund values that the spreadsheet add-in asks for. */
export const socketSnapshotExcel = (keys: string[], callback: (snapshot: SnapshotRecord) => void) =>
  zuf.api.fin.subscribe({ data: keys, isExcel: true }, (push) => callback({ ...push }))
