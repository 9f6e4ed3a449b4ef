/*
 * Gives reshapeQuote one record for each kind of quote and compares just the fields that a case
 * names, since toMatchObject lets others pass. A second check makes sure that the record passed in
 * has not been changed.
 */
import { expect, it } from 'vitest'
import { NO_VALUE, type SnapshotRecord } from '@/contract/security'
import { reshapeQuote } from './interbankQuotes'

/**
 * The position of a group decides its role, so null holds the place of one that is absent.
 */
const quote = (hq_type_code: string, fields: object, ...business_data_grp: (object | null)[]) =>
  ({ prod_code: 'X', hq_type_code, ...fields, business_data_grp }) as SnapshotRecord

/**
 * For bonds these come out under names of their own: last_px as last_px_ytm, px_change as
 * px_change_bp.
 */
const yields = { last_px: 2.1, business_final_px: 2.05, px_change: 5, open_px: 2.06 }
const price = (last_px: number, business_final_px: number) => ({ last_px, business_final_px })

// A price of 101 after 100 gives a change of 1 and a rate of 1, in percent. Against 0 the rate is
// 0 instead of infinite. Volumes shrink by a hundred, 5000 to 50, while a change of 0.25 becomes
// 25 basis points.
it.each<[string, SnapshotRecord, object]>([
  [
    'a bond has the change of its net price and the levels of its yield',
    quote('BONDCFES.FBR', { data_name: '国债01' }, null, yields, price(101, 100)),
    { prod_name: '国债01', last_px: 101, preclose_px: 100, px_change: 1, px_change_rate: 1 },
  ],
  [
    'a change against nothing has no rate',
    quote('BONDCFES.FBR', {}, null, yields, price(101, 0)),
    { px_change: 101, px_change_rate: 0, last_px_ytm: 2.1, px_change_bp: 5 },
  ],
  [
    'without a deal there is no change',
    quote('BONDCFES.FBR', {}, null, yields, price(NO_VALUE, 100)),
    { px_change: '--', px_change_rate: '--' },
  ],
  [
    'offers name both banks; what has no value is not scaled',
    quote(
      'BONDCFES.FBCR',
      {},
      null,
      null,
      { 'contributor name': '甲', last_px: 99, volume_piece: 5000 },
      { 'contributor name': '乙', last_px: 100, volume_piece: NO_VALUE },
    ),
    {
      buy_contributor_name: '甲',
      sell_last_px: 100,
      buy_volume_piece: 50,
      sell_volume_piece: NO_VALUE,
    },
  ],
  [
    'lending compares its last rate with the last deal, its mean with the last mean',
    quote(
      'MMCFES.CPR',
      { avg_px_rate: 0, wavg_px: 1.7 },
      null,
      { ...price(1.9, 1.8), business_amount: 700 },
      { business_final_px: 1.75, open_px: 1.77, px_change: 0.02 },
    ),
    { preclose_px: 1.8, business_final_px: 1.75, mean_px_change: 2, business_balance: 700 },
  ],
  [
    'exchange bonds count their change in basis points',
    quote('XSHG.D.REPO', { px_change: 0.25 }),
    { px_change_bp: 25 },
  ],
  [
    'a quote without its groups keeps what it has',
    quote('MMCFES.CBSA', { last_px: 1.5 }),
    { last_px: 1.5 },
  ],
])('%s', (_, given, expected) => {
  // A deep copy, because a shallow one would share the groups and miss a change inside them.
  const before = structuredClone(given)
  expect(reshapeQuote(given)).toMatchObject(expected)
  expect(given, 'other subscribers have the same record').toEqual(before)
})
