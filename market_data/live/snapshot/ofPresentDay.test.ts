/*
 * Checks what becomes of quotes whose trading day differs from the one in the market tables. The
 * tests send quotes of one bond through deliverSnapshot and read back the last record kept for its
 * key, while beginDay moves the tables to a given day.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { NO_VALUE, type SnapshotRecord } from '@/contract/security'
import type { MarketSummaries } from '@/contract/services/fin'
import { mergeSummaries } from '../../caches/marketTables'
import { provideLiveRequests, type LiveRequests } from '../requests'
import { SNAPSHOTS } from '../types'
import { forgetRecords, lastRecord, want } from '../wantedCodes'
import { clearFormerDays, deliverSnapshot } from './deliverSnapshot'

const KEY = 'CN260036.T.BONDCFES'
const [YESTERDAY, TODAY] = [20261222, 20261223]

const beginDay = (market_date: number) =>
  mergeSummaries({ BONDCFES: { market_date, type_grp: {} } } as unknown as MarketSummaries)

const quote = (last_px: number, market_date: number, time: number, type = 'FBR') => {
  // The base of 1.5 differs from every last_px used below, so a cleared quote shows whether its
  // base was replaced.
  const prices = { last_px, business_final_px: 1.5, market_date, data_timestamp: time }
  return {
    prod_code: 'CN260036.T',
    hq_type_code: `BONDCFES.${type}`,
    ...prices,
    business_data_grp: [null, { ...prices }, { ...prices }],
  } as SnapshotRecord
}
const shown = () => lastRecord(SNAPSHOTS, KEY) as SnapshotRecord

/**
 * Sources are compared by identity, so each call stands for another connection.
 */
const newConnection = () => ({ isOver: () => false })
const connection = newConnection()
const tell = (record: SnapshotRecord, source = connection) => deliverSnapshot(KEY, record, source)

beforeEach(() => {
  provideLiveRequests({ cacheHqTypeCode: vi.fn() } as unknown as LiveRequests)
  want(SNAPSHOTS, KEY, { id: 1, add: () => undefined } as never)
  // Records outlive a test in module state, and one test moves the day on, so both are set back.
  forgetRecords(SNAPSHOTS, [KEY], true)
  beginDay(TODAY)
})

/**
 * The old last_px of 1.6 has taken the place of the base of 1.5.
 */
const cleared = { last_px: NO_VALUE, business_final_px: 1.6, business_last_closedate: YESTERDAY }

it('clears the deals of an earlier day, whose price is then the one before', () => {
  tell(quote(1.6, YESTERDAY, 161747000))
  expect(shown()).toMatchObject({ ...cleared, market_date: TODAY, data_timestamp: 0 })
  expect(shown().business_data_grp).toMatchObject([null, cleared, cleared])
})

it('clears one side of a quote that is older than the other', () => {
  const offers = quote(1.7, TODAY, 90000000)
  const [, old] = quote(1.6, YESTERDAY, 161747000).business_data_grp as object[]
  // Only group 1 carries yesterday's date; the record itself is of today and keeps its price.
  tell({ ...offers, business_data_grp: [null, old, { last_px: 1.7 }] })
  expect(shown()).toMatchObject({
    last_px: 1.7,
    business_data_grp: [null, cleared, { last_px: 1.7 }],
  })
})

it('leaves what holds until it is released anew', () => {
  // Same day and price as a cleared quote, but for the type FBCV, which keeps them.
  tell(quote(1.6, YESTERDAY, 170000000, 'FBCV'))
  expect(shown()).toMatchObject({ last_px: 1.6, market_date: YESTERDAY })
})

it('clears what came before the tables of the new day', () => {
  const next = 20261224
  tell(quote(1.6, TODAY, 161747000))
  beginDay(next)
  clearFormerDays()
  expect(shown()).toMatchObject({ last_px: NO_VALUE, business_final_px: 1.6, market_date: next })
})

it('keeps the first deal when a later server still tells of the day before', () => {
  tell(quote(1.7, TODAY, 90000000))
  // Older and from another connection, it is held back instead of replacing the 1.7.
  tell(quote(1.6, YESTERDAY, 161747000), newConnection())
  expect(shown().last_px).toBe(1.7)
})

it('shows what comes after a record that was of tomorrow by mistake', () => {
  tell(quote(1.6, 20261224, 90000000))
  // Its date is the earlier one, yet it counts because it comes later on the same connection.
  tell(quote(1.7, TODAY, 90100000))
  expect(shown()).toMatchObject({ last_px: 1.7, market_date: TODAY })
})
