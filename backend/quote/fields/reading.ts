import { NO_VALUE, type FieldValue } from '@/contract/security'
import { IsUSA } from '@/dictionaries/market/keyTests'
import { unitOf } from '../../market/history/closes'
import type { Quote } from '../../market/quote'
import { isContract } from '../../market/security'
import type { OrderBook } from '../../market/trading/orderBook'
import type { Tick } from '../../market/trading/ticks'
import type { QuoteSource } from '../source'

/** A quote being read under a key, which may be that of a companion record. */
export interface Reading {
  quote: Quote
  key: string
  source: QuoteSource
  book?: OrderBook
  minute?: number
  ticks?: Tick[]
}

export type Read = (reading: Reading) => FieldValue | object

/** By their names on the wire. */
export type Fields = Record<string, Read>

export const price = ({ security }: Quote, value: number) => value / unitOf(security)

/** A value that only a traded security has. */
export const traded =
  (read: (quote: Quote, reading: Reading) => number): Read =>
  (reading) =>
    reading.quote.hasPrice ? read(reading.quote, reading) : NO_VALUE

/** American shares are dealt before the opening, too: meanwhile their last close stands. */
export const standsEarly = ({ status, security }: Quote) =>
  status === 'PRETR' && IsUSA({ finance_mic: security.market })

/** A value that such a share has before the opening, too. */
export const standing =
  (read: (quote: Quote, reading: Reading) => number): Read =>
  (reading) =>
    reading.quote.hasPrice || standsEarly(reading.quote) ? read(reading.quote, reading) : NO_VALUE

/** What a change is measured from: yesterday's settlement for futures and options, else its close. */
export const changeBase = ({ quote, source }: Reading) =>
  isContract(quote.security) ? source.market.previousSettlement(quote.security) : quote.previous
