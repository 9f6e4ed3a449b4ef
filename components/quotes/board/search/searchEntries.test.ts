/*
 * Runs the search entries against a faked name lookup, with one row that holds a single security
 * and one that holds two.
 */
import { expect, it, vi } from 'vitest'

const getProdDetail = vi.fn(async () => ({ prod_name: '长和' }))
vi.mock('@/app_shell/zuf', () => ({ zuf: fakeZuf({ api: { fin: { cache: { getProdDetail } } } }) }))
const { searchEntries } = await import('./searchEntries')

it('finds a row by both of its securities, and names by every reading', async () => {
  const share = { prod_code: '600000', finance_mic: 'XSHG', hq_type_code: 'ESA.M' }
  const list = [
    { ...share, prod_name: '重庆' },
    { ...share, prod_name: '万科A', h_prod_code: '00001', h_finance_mic: 'XHKG-M' },
  ]
  // The second row yields two entries with the same index 1; 重 can be read with z or c, hence two
  // initials.
  expect(await searchEntries(list, 'h_')).toEqual([
    { prod_code: '600000', prod_name: '重庆', chilspelling: ['zq', 'cq'], index: 0 },
    { prod_code: '600000', prod_name: '万科A', chilspelling: ['wkA', 'mkA'], index: 1 },
    {
      prod_code: '00001',
      prod_name: '长和',
      chilspelling: expect.arrayContaining(['ch', 'zh']),
      index: 1,
    },
  ])
  // Only the security without a name in the list is looked up.
  expect(getProdDetail).toHaveBeenCalledExactlyOnceWith('00001.XHKG-M')
})
