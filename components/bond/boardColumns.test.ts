/*
 * Sends columns of the real bond board table through `toLiveColumn` and the cell writer, and
 * compares the text and colour of the resulting cell. Each case names a board, a column and a
 * quote, while the row and the market's quotes are the same for all.
 */
import { expect, it } from 'vitest'
import { cellWriter } from '@/components/quotes/live_table/cells'
import { NO_VALUE, type SnapshotRecord } from '@/contract/security'
import { bondBoardColumnTable } from '@/dictionaries/fields/bondBoardColumns'
import { toLiveColumn } from './boardColumns'

/**
 * Hides the global `Set` within this module: here it is the name of a board.
 */
type Set = keyof typeof bondBoardColumnTable

/**
 * Puts the prices at the index of their business type, as `[type]` on an array; type 2 leaves the
 * places 0 and 1 empty.
 */
const inGroup = (type: number, prices: object) => ({
  business_data_grp: Object.assign([], { [type]: prices }),
})
const moved = (last_px: number, business_final_px: number) => ({ last_px, business_final_px })
/**
 * The bond's deal record, with a base of 101. The same price of 100 therefore rises against the
 * quote's own 99 in the FBR case, but falls against this 101 in the FBSCR one, whose base comes
 * from the market.
 */
const market = { 'CN240011.T.BONDCFES': inGroup(2, moved(1, 101)) } as Record<string, object>

// prettier-ignore
it.each<[Set, id: string, quote: object, text: string, color?: string]>([
  ['BONDCFES.BCOQ', 'px_change_rate', inGroup(2, moved(101, 100)), '1.00', 'increase'],
  ['BONDCFES.BCOQ', 'px_change_rate', inGroup(2, moved(101, 0)), '0.00', 'flat'],
  ['BONDCFES.BCOQ', 'px_change_rate', inGroup(2, moved(NO_VALUE, 100)), '--'],
  ['BONDCFES.FBR', 'DataTime', { data_timestamp: 93000000 }, '09:30'],
  ['BONDCFES.FBR', 'last_business_balance', inGroup(1, { last_business_balance: NO_VALUE }), '--'],
  ['BONDCFES.FBR', 'bs_type', inGroup(1, { bs_type: 4 }), '卖被点'],
  ['BONDCFES.FBR', 'bs_type', inGroup(1, { bs_type: 2 }), ''],
  ['BONDCFES.FBR', 'data_name', { prod_name: '国债' }, '国债'],
  ['BONDCFES.FBR', 'last_px', inGroup(2, moved(100, 99)), '100.0000', 'increase'],
  ['BONDCFES.FBSCR', 'last_px', inGroup(2, moved(100, 99)), '100.0000', 'decrease'],
  // As the page of the bond writes it: a half goes up.
  ['BONDCFES.FBR', '40360', {}, '1.132Y'],
  ['BONDCFES.FBR', '55990', {}, '1.8000'],
  ['BONDCFES.FBR', '33630', {}, '--'],
  ['exchangeBond', 'px_buy_one', { bid_grp: '99.5,300,0,2', tick_size: 3, preclose_px: 100 }, '99.500', 'decrease'],
  ['exchangeBond', 'sell_size', { offer_grp: '99.5,300,0,2', shares_per_hand: 10 }, '30'],
  ['exchangeBond', 'px_sell_one', { offer_grp: '' }, '--'],
  ['standardBondForward', 'px_change', moved(100, NO_VALUE), '--'],
  ['standardBondForward', 'px_change_rate', moved(100, 0), '--'],
  ['standardBondForward', 'buyAmount', inGroup(2, { volume_piece: 2e9 }), '2'],
  ['bondForward', 'open_px_yield', inGroup(1, { open_px: 1.5, business_final_px: 1.6 }), '1.5000', 'decrease'],
  ['bondForward', 'business_last_closedate', inGroup(2, { business_last_closedate: 20261224 }), '2026-12-24'],
])('%s writes %s of %j', (set, id, quote, text, color) => {
  // Index 5 lies beyond the first three columns, so none of these is frozen.
  const column = toLiveColumn(bondBoardColumnTable[set].find((one) => one.id === id)!, 5)
  // The code ends in DQ, yet the market's record is found under T, because the key is built anew
  // from the bond's number.
  const identity = { prod_code: 'CN240011.DQ', finance_mic: 'BONDCFES', hq_type_code: '' }
  // Indicators are read from the row, not from the quote: one as a number, one as a text and one
  // missing. 1.1315 is written as 1.132 with its unit.
  const row = { ...identity, 40360: 1.1315, 55990: '1.8', 33630: null }
  const quoteOf = (key: string) => market[key] as SnapshotRecord
  const cell = cellWriter(column)({ row, quote: quote as SnapshotRecord, quoteOf })
  // A case without a colour expects the cell to have no class at all.
  expect([cell.content, cell.class]).toEqual([text, color])
})
