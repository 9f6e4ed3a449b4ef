/*
 * Checks the text and colour that a quote's field gets, from the raw record through validity,
 * trading status, lots, units and decimals. The colour is worked out from the finished text, so
 * most cases assert both together. The last two tests call the helpers beneath directly.
 */
import { describe, expect, it } from 'vitest'
import { NO_VALUE } from '@/contract/security'
import { formatValue, handlePrecision } from './fields'
import { quoteField } from './quoteField'
import { handlePxChange } from './validity'

/**
 * Each case overrides parts of this record. Its price of 10.5 stands above the previous close of
 * 10, so it reads as a rise unless a case changes that.
 */
const share = {
  finance_mic: 'XSHG',
  hq_type_code: 'ESA.M',
  trade_status: 'TRADE',
  preclose_px: 10,
  last_px: 10.5,
  px_change_rate: 5,
  business_amount: 12_345_600,
  shares_per_hand: 100,
  ttm_pe_rate: -3,
}

describe('a field of a quote', () => {
  // The volume of 12,345,600 at 100 shares a lot is 123,456 lots, hence 12.35万. A rate of -0.001
  // is written 0.00% and coloured by that text, hence flat.
  it.each([
    ['a price against the previous close', 'last_px', {}, '10.50', 'increase'],
    ['a rate against zero', 'px_change_rate', { px_change_rate: -1.236 }, '-1.24%', 'decrease'],
    ['a fall too small to show', 'px_change_rate', { px_change_rate: -0.001 }, '0.00%', 'flat'],
    ['an unchanged price', 'last_px', { last_px: 10 }, '10.00', 'flat'],
    ['lots in Chinese units', 'business_amount', {}, '12.35万', 'number'],
    ['a loss instead of a ratio', 'ttm_pe_rate', {}, '亏损', undefined],
    ['no value', 'last_px', { last_px: NO_VALUE }, '--', undefined],
    ['a share without a price', 'last_px', { last_px: 0 }, '--', undefined],
    ['an empty level of the order book', 'sell_price_2', { sell_price_2: 0 }, '--', undefined],
    [
      'a price without one to compare with',
      'last_px',
      { preclose_px: NO_VALUE },
      '10.50',
      undefined,
    ],
    ['a field that is missing', 'high_px', {}, '--', undefined],
    ['before the open', 'last_px', { trade_status: 'START' }, '--', undefined],
  ])('%s', (_, field, changes, text, color) => {
    expect(quoteField(field, { ...share, ...changes })).toEqual({ text, color })
  })

  // The base is cut like the value: 12345.678 against an uncut 12345.6789 would count as a fall,
  // and 1.6857 against 1.68567 as a rise.
  it('is flat when it reads like its base, though both are cut', () => {
    const index = { ...share, last_px: 12345.6789, preclose_px: 12345.6789 }
    const options = { precision: 4 }
    expect(quoteField('last_px', index, options)).toEqual({ text: '12345.678', color: 'flat' })
    const bond = { ...share, last_px_ytm: 1.68567, preclose_px_ytm: 1.68567 }
    expect(quoteField('last_px_ytm', bond, options)).toEqual({ text: '1.6857', color: 'flat' })
  })

  // The record has no previous close, so the colour can only come from the change of -0.4.
  it("colours a fund's price by its change", () => {
    const fund = { hq_type_code: 'OF', last_px: 1.2345, px_change_rate: -0.4 }
    const options = { precision: 4 }
    expect(quoteField('last_px', fund, options)).toEqual({ text: '1.2345', color: 'decrease' })
  })

  // PRETR hides prices in other markets but not for US shares. The spread's base is negative, so 0
  // against -25 is a rise.
  it('shows US shares before the open, and a rate of 0 where rates can be 0', () => {
    const us = { ...share, finance_mic: 'XNAS', trade_status: 'PRETR' }
    expect(quoteField('last_px', us).text).toBe('10.50')
    const rate = { hq_type_code: 'FXCFES.FSRC', last_px: 0 }
    expect(quoteField('last_px', rate, { precision: 4 }).text).toBe('0.0000')
    const spread = { hq_type_code: 'TQRM-SPD.RUCC', last_px: 0, preclose_px: -25 }
    expect(quoteField('last_px', spread, { precision: 0 })).toEqual({
      text: '0',
      color: 'increase',
    })
  })

  // The price of 10.5 lies between the close of 10 and the settlement of 11, so the colour reveals
  // which was used. A given base wins over both.
  it('compares with another price where the market does', () => {
    const future = { ...share, finance_mic: 'XSGE', hq_type_code: 'XSGE.FC.METAL' }
    const quote = { ...future, prev_settlement: 11, business_amount: 500 }
    expect(quoteField('last_px', quote).color).toBe('decrease')
    expect(quoteField('last_px', quote, { base: 10 }).color).toBe('increase')
    expect(quoteField('business_amount', quote).text).toBe('500')
  })
})

// formatValue ignores the caller's decimals for an unknown field and returns the number itself,
// while handlePrecision falls back on them.
it('leaves unknown fields to the decimals of the caller', () => {
  expect(formatValue('no_such_field', 1.236, 2)).toBe(1.236)
  expect(handlePrecision('no_such_field', 1.236, 2)).toBe('1.24')
  expect(formatValue('px_change_rate', 1.236)).toBe('1.24%')
})

// A base of 0 gives a rate of 0 instead of a division by zero; a missing price leaves both results
// as "--".
it.each([
  [{ last_px: 11, business_final_px: 10 }, 1, 10],
  [{ last_px: 11, business_final_px: 0 }, 11, 0],
  [{ last_px: NO_VALUE, business_final_px: 10 }, '--', '--'],
  [{ last_px: 11 }, '--', '--'],
])('works out the change of %j', (prices, px_change, px_change_rate) => {
  // The result is written into the record passed in, so a copy keeps the expected prices
  // untouched.
  const record = { ...prices }
  handlePxChange(record)
  expect(record).toEqual({ ...prices, px_change, px_change_rate })
})
