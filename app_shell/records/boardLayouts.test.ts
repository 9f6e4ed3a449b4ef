import { beforeEach, expect, test, vi } from 'vitest'
import { findBoardSet } from '@/dictionaries/fields/boardSets'
import { encodeBody } from './jsonBody'

const records = { get: vi.fn(), add: vi.fn(async () => '9'), update: vi.fn(), delete: vi.fn() }
vi.mock('./request', () => ({ families: {}, recordsOf: () => records }))
vi.mock('../utils/log', () => ({ log: () => undefined }))

const { boardFieldService } = await import('./boardLayouts')

const [first, second] = findBoardSet(1010).fields
const layout = (...fields: object[]) => encodeBody({ Fields: fields, FrozenColumnCount: 2 })

beforeEach(() => vi.clearAllMocks())

test('a choice after a failed start changes the stored layout, and adds no second one', async () => {
  records.get.mockRejectedValueOnce(new Error('lost'))
  await expect(boardFieldService.whenRead()).rejects.toThrow()
  records.get.mockResolvedValue([{ id: '1', name: '1010,1020', value: layout(second!) }])
  await boardFieldService.updateFieldsByCategory({
    category: 1010,
    fields: [first!],
    fixedColumnLen: 1,
  })
  expect(records.update).toHaveBeenCalledWith('1', expect.anything())
  expect(records.add).not.toHaveBeenCalled()
})

test.each([{}, 5, { Fields: 'a' }, { Fields: [null] }])('%j is no layout', async (body) => {
  records.get.mockResolvedValue([{ id: '1', name: '1010,1020', value: encodeBody(body) }])
  await boardFieldService.getTableFields()
  expect(boardFieldService.getFieldsByCategory(1010).fields).toBe(findBoardSet(1010).fields)
})

test('categories of one set share a layout; a column that is gone leaves the others', async () => {
  records.get.mockResolvedValue([
    { id: '1', name: '1010,1020', value: layout(first!, { id: 'gone', name: '旧列' }, second!) },
  ])
  await boardFieldService.getTableFields()
  const shown = boardFieldService.getFieldsByCategory(1020)
  expect(shown).toEqual({ fields: [first, second], fixedColumnLen: 2 })
  await boardFieldService.updateFieldsByCategory({ category: 1020, ...shown })
  expect(records.update).toHaveBeenCalledWith('1', expect.objectContaining({ name: '1010,1020' }))
})

test('a layout that cannot be read is neither deleted nor overwritten', async () => {
  records.get.mockResolvedValue([{ id: '1', name: '1010,1020', value: 'bm90IGpzb24=' }])
  await boardFieldService.getTableFields()
  expect(boardFieldService.getFieldsByCategory(1010).fields).toBe(findBoardSet(1010).fields)
  await boardFieldService.updateFieldsByCategory({
    category: 1010,
    fields: [first!],
    fixedColumnLen: 1,
  })
  expect(boardFieldService.getFieldsByCategory(1010).fields).toEqual([first])
  expect([records.update, records.delete].flatMap(({ mock }) => mock.calls)).toEqual([])
})
