/*
 * Runs the column layouts of the quote boards against a fake record service: how they are read,
 * shared by the categories of a set and written back. Tests put records into the service, load or
 * change them through `boardFieldService`, then compare what is stored or shown. The service and
 * the loaded module live through the whole run, and the last test builds on records left by the
 * one before it, so their order matters.
 */
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { findBoardSet } from '@/dictionaries/fields/boardSets'
import { passTime, service } from './fakeService'
import { encodeBody } from './jsonBody'
import { unsavedChanges } from './recordsOf'

// Only `send` is replaced. The factory imports the fake itself, because Vitest moves this call
// above the imports.
vi.mock('./request', async (actual) => ({
  ...(await actual<object>()),
  send: (await import('./fakeService')).send,
}))
vi.mock('../utils/log', () => ({ log: () => undefined }))

const { boardFieldService } = await import('./boardLayouts')

const [first, second] = findBoardSet(1010).fields
/**
 * Encoded bodies are compared as whole texts, so the order of the keys counts.
 */
const fieldOf = ({ id, name }: { id: string; name: string }) => ({ name, id })
const layout = (...fields: object[]) => encodeBody({ Fields: fields, FrozenColumnCount: 2 })

const FAMILY = '280201'
const have = (value: string) => (service.records[FAMILY] = [{ id: '1', name: '1010,1020', value }])
const choose = () =>
  boardFieldService.updateFieldsByCategory({ category: 1010, fields: [first!], fixedColumnLen: 1 })

beforeAll(() => {
  vi.useFakeTimers({ toFake: ['performance'] })
})
// Resets the two switches but not the records, which stay until `have` replaces them.
beforeEach(() => void Object.assign(service, { isDown: false, refuses: () => false }))

test('a choice after a failed start changes the stored layout, and adds no second one', async () => {
  have(layout(second!))
  service.isDown = true
  await expect(boardFieldService.whenRead()).rejects.toThrow()
  service.isDown = false
  // The failed start has loaded nothing, so the choice must find record 1 first; otherwise a
  // second record would appear.
  await choose()
  expect(service.records[FAMILY]).toEqual([
    {
      id: '1',
      name: '1010,1020',
      value: encodeBody({ Fields: [fieldOf(first!)], FrozenColumnCount: 1 }),
    },
  ])
})

test.each([{}, 5, { Fields: 'a' }, { Fields: [null] }])('%j is no layout', async (body) => {
  have(encodeBody(body))
  await boardFieldService.getTableFields()
  expect(boardFieldService.getFieldsByCategory(1010).fields).toBe(findBoardSet(1010).fields)
})

test('categories of one set share a layout; a column that is gone leaves the others', async () => {
  have(layout(first!, { id: 'gone', name: '旧列' }, second!))
  await boardFieldService.getTableFields()
  // Of three stored columns the unknown one is dropped, while the frozen count stays 2.
  const shown = boardFieldService.getFieldsByCategory(1020)
  expect(shown).toEqual({ fields: [first, second], fixedColumnLen: 2 })
  await boardFieldService.updateFieldsByCategory({ category: 1020, ...shown })
  expect(service.records[FAMILY]).toMatchObject([{ id: '1', name: '1010,1020' }])
})

test('a layout that cannot be read is neither deleted nor overwritten', async () => {
  have('bm90IGpzb24=')
  await boardFieldService.getTableFields()
  // The unreadable record has to outlast a later load too, not just the first.
  passTime()
  await boardFieldService.getTableFields()
  expect(boardFieldService.getFieldsByCategory(1010).fields).toBe(findBoardSet(1010).fields)
  await choose()
  expect(boardFieldService.getFieldsByCategory(1010).fields).toEqual([first])
  expect(service.records[FAMILY]).toMatchObject([{ id: '1', value: 'bm90IGpzb24=' }, {}])
})

test('columns that are chosen for several boards at once are one change, also beside a refused one', async () => {
  // This is record 1 from the test before, made readable again so that category 1010 has a layout
  // to change.
  const [old] = service.records[FAMILY]!
  old!.value = layout(second!)
  service.refuses = (_, { id }) => id === old!.id
  const chosen = [1010, 'list 1', 'list 2'].map((category) =>
    boardFieldService.updateFieldsByCategory({ category, fields: [first!], fixedColumnLen: 1 }),
  )
  // One microtask later the three calls count as a single unsaved change, not three.
  await Promise.resolve().then(() => {})
  expect(unsavedChanges.value).toBe(1)
  await expect(Promise.all(chosen)).rejects.toThrow('refused')
  const value = encodeBody({ Fields: [fieldOf(first!)], FrozenColumnCount: 1 })
  expect(old!.value).toBe(layout(second!))
  expect(service.records[FAMILY]!.slice(-2)).toMatchObject([
    { name: 'list 1', value },
    { name: 'list 2', value },
  ])
})
