/*
 * Checks how one row of fundamentals reaches several keys, with the code table and the query
 * replaced by mocks.
 */
import { expect, it, vi } from 'vitest'
import { basicPanelSub } from './fundamentals'

const calls = vi.hoisted(() => ({ mappings: vi.fn(), query: vi.fn() }))
vi.mock('../plates/codeTable', () => ({ codeTableModal: { getGilcodeByHscode: calls.mappings } }))
vi.mock('./quote', () => ({ queryInBody: calls.query }))

it('gives the fundamentals of a bond to its deals and to its offers', async () => {
  const keys = ['250010.T.BONDCFES', '250010.Q.BONDCFES', '9.T.BONDCFES']
  const [deals, offers, unknown] = keys.map((hscode, i) => ({
    gilcode: i < 2 ? '250010.IB' : '9.IB',
    hscode,
  }))
  calls.mappings.mockResolvedValue([deals, offers, unknown])
  // No row comes for '9.IB', so the third key has to be missing from the result.
  calls.query.mockResolvedValue({ data: { rows: [{ secucode: '250010.IB', 57668: 2.5 }] } })

  const figures = { hq_type_code: 'BONDCFES', business_left_term: 2.5 }
  expect(await basicPanelSub(keys)).toEqual({
    [keys[0]!]: { prod_code: '250010.T', ...figures },
    [keys[1]!]: { prod_code: '250010.Q', ...figures },
  })
  // Three mappings but two codes: the shared one is asked for once.
  expect(calls.query.mock.calls[0]![0].GilCodes).toEqual(['250010.IB', '9.IB'])
})
