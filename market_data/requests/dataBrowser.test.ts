/*
 * Checks the data browser queries against made-up replies. Only the client's hqDataPost is
 * replaced, so a query still passes through the code of the quote requests. The tests share that
 * one mock and set its reply before they ask.
 */
import { expect, it, vi } from 'vitest'
import { indicatorRows, queryPage, queryRows } from './dataBrowser'

/**
 * Hoisted, because vi.mock moves above the imports and its factory needs the function by then.
 */
const hqDataPost = vi.hoisted(() => vi.fn())
vi.mock('../http/client', () => ({ hqDataPost }))

const data = { rows: [{ secucode: '600000.SH' }], attributes: { queryfound: '450' } }

it.each([{ success: '1', code: null }, { success: null, code: '200' }, { code: 200 }])(
  'takes the rows of an answer with %j',
  async (head) => {
    hqDataPost.mockResolvedValue({ ...head, data })
    // The total of 450 comes from `queryfound`, which is text, and not from counting the single
    // row.
    expect(await queryPage('Funds', {}, { PageNo: 1, PageSize: 1 })).toEqual({
      rows: data.rows,
      total: 450,
    })
  },
)

it.each([{ success: '0', data }, { success: 0, data }, { code: '500', data }, { success: '1' }])(
  'fails for %j',
  async (reply) => {
    hqDataPost.mockResolvedValue(reply)
    await expect(queryRows('Funds')).rejects.toThrow('Funds')
  },
)

it('names the column of an indicator by its number, and asks nothing about no securities', async () => {
  // Calls of earlier tests have to go, or the count of one call below would be wrong.
  hqDataPost.mockReset().mockResolvedValue({ data })
  const named = { Code: '30947', Alias: 'createTime' }
  await indicatorRows([], [1423])
  await indicatorRows(['600000.SH'], [1423, named])
  expect(hqDataPost).toHaveBeenCalledOnce()
  expect(hqDataPost.mock.lastCall![1].IndicatorExps).toEqual([{ Code: 1423, Alias: '1423' }, named])
})

it('finds nothing where the rows are null', async () => {
  hqDataPost.mockResolvedValue({ success: '1', data: { rows: null } })
  expect(await queryRows('Funds')).toEqual([])
})

it('drops what is no row, and keeps records and lists', async () => {
  // A list counts as a row since its type is 'object' too; null and '' are what falls out.
  const rows = [{ bank: 'A' }, null, ['B', 1], '', { bank: 'C' }]
  hqDataPost.mockResolvedValue({ data: { rows } })
  expect(await queryRows('Rates')).toEqual([{ bank: 'A' }, ['B', 1], { bank: 'C' }])
})
