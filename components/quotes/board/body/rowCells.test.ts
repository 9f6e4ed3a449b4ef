/*
 * Checks the cells that `rowCellWriter` fills for a row of two securities, and how `fadeMarks`
 * ends their marks. The tests share `pair`, which makes a fresh row each time, and `write`, which
 * fills cells with the clock passed in, so no test has to wait.
 */
import { expect, it, vi } from 'vitest'
import { toLiveRow } from '../../shared/quoteWriter'
import type { BoardColumn } from '../params'

const cache = { getMarketSummary: () => undefined }
vi.mock('@/app_shell/zuf', () => ({ zuf: fakeZuf({ api: { fin: { cache } } }) }))
/**
 * Imported here and not at the top, because the mock's factory reads `cache`, which must exist by
 * then.
 */
const { fadeMarks, rowCellWriter } = await import('./rowCells')

const render = () => ''
const columns = [
  'index',
  'special_marker',
  'prod_code',
  'prod_name',
  'last_px',
  'h_prod_code',
  'h_last_px',
]
  .map((id): BoardColumn => ({ id, name: id, canSort: 1 }))
  .concat({ id: 'own', name: '自有', canSort: 0, render })
const all = columns.map((_, index) => index)

const pair = () =>
  toLiveRow({
    prod_code: '600000',
    finance_mic: 'XSHG',
    hq_type_code: 'ESA.M',
    display_prod_code: '600000',
    prod_name: '浦发银行',
    special_marker: 20,
    last_px: 9,
    preclose_px: 10,
    h_prod_code: '00001',
    h_finance_mic: 'XHKG-M',
    h_hq_type_code: 'ES',
    h_display_prod_code: '00001',
    h_last_px: 60,
    h_preclose_px: 50,
  })

function write(row: ReturnType<typeof pair>, indices = all, now = 0, cells = []) {
  // Just the second security is watched, so a colour on the first one's code would be a mix-up.
  const watched = new Set(['00001.XHKG-M'])
  rowCellWriter({ columns, comparePrefix: 'h_', watched })(row, cells, indices, now)
  return cells as Parameters<typeof fadeMarks>[0]
}

it('colours each price by its own security, and what is in the watch list', () => {
  const cells = write(pair())
  // The name is coloured although its own security is not watched: one of the pair is enough. 9 is
  // below its previous close of 10, and 60 above its 50. The number column stays empty, and the
  // rendered column gets an object instead of a text.
  expect(cells.map((cell) => cell && [cell.content, cell.class])).toEqual([
    undefined,
    ['R T', undefined],
    ['600000', undefined],
    ['浦发银行', 'code-color'],
    ['9.00', 'decrease'],
    ['00001', 'code-color'],
    ['60.00', 'increase'],
    [expect.objectContaining({ value: '--', field: columns[7] }), undefined],
  ])
})

it('writes only the columns in sight', () => {
  // The cells form a sparse array, so its keys are the columns that were written.
  expect(Object.keys(write(pair(), [4]))).toEqual(['4'])
})

it('marks a change for a while', () => {
  const row = pair()
  // 1 stands for a rise. The price still counts as a decrease against the previous close; mark and
  // colour are independent.
  row.animateColor.last_px = 1
  const cells = write(row, [4], 1_000)
  expect(cells[4]!.class).toBe('decrease animate-increase')
  // Written at 1,000, the mark lasts until 1,600: it is there at 1,300 and gone at 1,700. The
  // class is read last, after both calls.
  expect([fadeMarks(cells, 1_300), fadeMarks(cells, 1_700), cells[4]!.class]).toEqual([
    true,
    false,
    'decrease',
  ])
})

it('ends the values of a column that asks for it with the suffix of their field', () => {
  const suffixed = ['px_change_rate', 'amplitude'].map((id): BoardColumn => ({
    id,
    name: id,
    canSort: 1,
    valueSuffix: true,
  }))
  const cells: Parameters<typeof fadeMarks>[0][number][] = []
  const row = Object.assign(pair(), { px_change_rate: -10 })
  rowCellWriter({ columns: suffixed, watched: new Set() })(row, cells, [0, 1], 0)
  // `amplitude` has no value, and the placeholder takes no suffix.
  expect(cells).toMatchObject([{ content: '-10.00%', class: 'decrease' }, { content: '--' }])
})
