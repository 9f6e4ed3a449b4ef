import { expect, it, vi } from 'vitest'
import { indicatorRows, queryPage, queryRows } from './dataBrowser'

const queryInBody = vi.hoisted(() => vi.fn())
vi.mock('./quote', () => ({ queryInBody }))

const data = { rows: [{ secucode: '600000.SH' }], attributes: { queryfound: '450' } }

it.each([{ success: '1' }, { code: '200' }])(
  'takes the rows of an answer with %j',
  async (head) => {
    queryInBody.mockResolvedValue({ ...head, data })
    expect(await queryPage('Funds', {}, { PageNo: 1, PageSize: 1 })).toEqual({
      rows: data.rows,
      total: 450,
    })
  },
)

it.each([{ success: '0', data }, { code: '500', data }, { success: '1' }])(
  'fails for %j',
  async (reply) => {
    queryInBody.mockResolvedValue(reply)
    await expect(queryRows('Funds')).rejects.toThrow('Funds')
  },
)

it('names the column of an indicator by its number, and asks nothing about no securities', async () => {
  queryInBody.mockReset().mockResolvedValue({ data })
  const named = { Code: '30947', Alias: 'createTime' }
  await indicatorRows([], [1423])
  await indicatorRows(['600000.SH'], [1423, named])
  expect(queryInBody).toHaveBeenCalledExactlyOnceWith(
    expect.objectContaining({ IndicatorExps: [{ Code: 1423, Alias: '1423' }, named] }),
  )
})

it('drops what is no row, and keeps records and lists', async () => {
  const rows = [{ bank: 'A' }, null, ['B', 1], '', { bank: 'C' }]
  queryInBody.mockResolvedValue({ data: { rows } })
  expect(await queryRows('Rates')).toEqual([{ bank: 'A' }, ['B', 1], { bank: 'C' }])
})
