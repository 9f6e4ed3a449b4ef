/*
 * Checks whole sheets as text, with the quote server and the fund query mocked. Each case feeds
 * securities and columns to boardSheet and compares the written cells and the number of lacking
 * rows. Two marks must stay apart: "--" where a quote came without a usable value, and an empty
 * cell where no quote came at all.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { NO_VALUE } from '@/contract/security'
import { findBoardSet } from '@/dictionaries/fields/boardSets'
import { type BoardColumn, ListKind } from '../params'
import { boardSheet } from './boardSheet'

const quote = vi.hoisted(() => ({ getReal: vi.fn(), getPremiumRate: vi.fn() }))
vi.mock('@/app_shell/zuf', () => ({
  zuf: fakeZuf({ api: { fin: { quote, cache: { getMarketSummary: () => undefined } } } }),
}))

const fundValues = vi.hoisted(() => vi.fn())
vi.mock('@/market_data/live/queries/fundQuotes', () => ({ queryFundQuotes: fundValues }))

const share = (prod_code: string) => ({ prod_code, finance_mic: 'XSHG', hq_type_code: 'ESA.M' })
const traded = { hq_type_code: 'XSHG.ESA.M', trade_status: 'TRADE', last_px: 10 }
const params = { type: ListKind.Explicit, blockCode: [] }
const columnsOf = (...ids: string[]) => ids.map((id): BoardColumn => ({ id, name: id, canSort: 1 }))

beforeEach(() => void vi.resetAllMocks())

it('asks by the hundred, once more for what is lacking, and counts what still is', async () => {
  let failures = 0
  // The batch from 600000 fails once, the one from 600100 each time. The five numbers are batch
  // sizes: 100, 100 and 50 at first, then the 200 lacking rows again in two batches.
  quote.getReal.mockImplementation(async ({ en_prod_code }) => {
    const keys: string[] = en_prod_code.split(',')
    if (keys[0] === '600100.XSHG' || (keys[0] === '600000.XSHG' && !failures++))
      throw new Error('down')
    return Object.fromEntries(keys.map((key) => [key, { ...traded, bid_grp: '9.5,300,0,0,' }]))
  })
  const securities = Array.from({ length: 250 }, (_, i) => share(String(600_000 + i)))
  const columns = columnsOf('index', 'prod_code', 'last_px', 'buy_price', 'open_px')
  const { sheet, lacking } = await boardSheet(securities, { params, columns })
  const requests = quote.getReal.mock.calls.map(([request]) => request)
  expect(requests.map(({ en_prod_code }) => en_prod_code.split(',').length)).toEqual([
    100, 100, 50, 100, 100,
  ])
  // buy_price is no field of the request: it is read from the first part of bid_grp, hence 9.50
  // for 9.5.
  expect(requests[0].fields).toContain('last_px,bid_grp,open_px')
  expect(lacking).toBe(100)
  expect([sheet[1], sheet[101], sheet[250]]).toEqual([
    [1, expect.stringContaining('600000'), '10.00', '9.50', '--'],
    [101, expect.stringContaining('600100'), '', '', ''],
    [250, expect.stringContaining('600249'), '10.00', '9.50', '--'],
  ])
})

it('writes the twin of a suspended share, and both premiums', async () => {
  quote.getReal.mockResolvedValue({
    '600011.XSHG': { ...traded, trade_status: 'SUSP' },
    '600012.XSHG': traded,
    '00902.XHKG-M': { ...traded, hq_type_code: 'XHKG-M.ES', last_px: 4.5 },
  })
  // Each answer carries the type it was asked for as its value, so 2.00 and 3.00 prove that both
  // premium columns sent their own request and got its answer.
  quote.getPremiumRate.mockImplementation(async ({ qsp_premium_query_type: type }) => [
    { ...share('600012'), [type === 3 ? 'ah_ab_premium_rate' : 'ab_ah_premium_rate']: type },
  ])
  const columns = findBoardSet(1023).fields.filter(({ id }) => /last_px|premium/.test(id))
  const { sheet, lacking } = await boardSheet(
    [{ ...share('600011'), h_prod_code: '00902', h_finance_mic: 'XHKG-M' }, share('600012')],
    { params: { ...params, comparePrefix: 'h_' }, columns: columns as BoardColumn[] },
  )
  // A share without an h_ code is not lacking: there was nothing to ask for on that side.
  expect(lacking).toBe(0)
  expect(sheet.slice(1)).toEqual([
    ['--', '--', '4.50', '--'],
    ['2.00', '10.00', '--', '3.00'],
  ])
})

it('writes the last net value of an open-end fund, and no speculation where nothing is held', async () => {
  quote.getReal.mockResolvedValue({
    '600011.XSHG': { ...traded, business_amount: 9e9, amount: NO_VALUE },
  })
  // The fund gets its value from this query alone, as its key is kept out of getReal.
  fundValues.mockImplementation(async (keys, take) =>
    take(keys[0], { hq_type_code: 'OF', last_px: 1.1648 }),
  )
  const fund = { prod_code: '000139', finance_mic: 'OF', hq_type_code: 'OF' }
  const columns = columnsOf('last_px', 'open_px', 'speculation_degree')
  const { sheet, lacking } = await boardSheet([fund, share('600011')], { params, columns })
  // No column is called amount; speculation_degree needs it, so it must be among the requested
  // fields. Without a value for it the cell reads "--", whatever business_amount says.
  expect(quote.getReal.mock.lastCall![0].fields.split(',')).toContain('amount')
  expect([sheet.slice(1), lacking]).toEqual([
    [
      ['1.1648', '--', '--'],
      ['10.00', '--', '--'],
    ],
    0,
  ])
})
