/*
 * Reads what futures and options have beyond a price: open interest, settlement, strike and
 * expiry. ofContract turns other securities away with NO_VALUE, while the option fields test call
 * themselves and the texts fall back to an empty one. Positions come from interest, which the
 * ratio to volume and the daily change share.
 */
import { NO_VALUE } from '@/contract/security'
import { isContract } from '../../market/security'
import { historicVolatility } from '../historicVolatility'
import { interestAt } from '../interest'
import { settlementOf } from '../settlement'
import { changeBase, price, type Fields, type Read, type Reading } from './reading'

const ofContract =
  (read: (reading: Reading) => number): Read =>
  (reading) =>
    isContract(reading.quote.security) ? read(reading) : NO_VALUE

/**
 * Does not test for a contract itself, so callers must.
 */
export const interest = ({ quote, source }: Reading) =>
  interestAt(source, quote.security, quote.moment.dayIndex, quote.minute)

export const contractFields: Fields = {
  amount: ofContract(interest),
  // Never pushed: only rankings need it.
  speculation_degree: ofContract((reading) => {
    // Zero positions would make a useless divisor, so they give NO_VALUE.
    const held = interest(reading)
    return held ? reading.quote.volume / held : NO_VALUE
  }),
  amount_delta: ofContract(
    (reading) =>
      interest(reading) - reading.source.market.facts(reading.quote.security).previousInterest,
  ),
  prev_settlement: ofContract((reading) => price(reading.quote, changeBase(reading))),
  settlement: ofContract(
    ({ quote, source }) => settlementOf(source, quote.security, quote.moment.dayIndex) ?? NO_VALUE,
  ),
  underlying: ({ quote }) => quote.security.underlying ?? '',
  history_iv: ({ quote: { security }, source }) =>
    security.call === undefined
      ? NO_VALUE
      : historicVolatility(source.market, security.underlying!),
  exercise_price: ({ quote: { security } }) =>
    security.call === undefined ? NO_VALUE : security.strike!,
  // False means a put and undefined no option, hence the comparison before the truth test.
  call_put: ({ quote }) =>
    quote.security.call === undefined ? '' : quote.security.call ? 'C' : 'P',
  expire_date: ({ quote }) => quote.security.expiry ?? NO_VALUE,
  end_trade_date: ({ quote }) => quote.security.expiry ?? NO_VALUE,
  exercise_date: ({ quote }) => quote.security.expiry ?? NO_VALUE,
  contract_unit: ({ quote: { security } }) => (isContract(security) ? security.kind.multiplier : 1),
  contract_code: ({ quote }) => quote.security.code,
}
