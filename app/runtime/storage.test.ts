/*
 * Checks the store against real files: what it writes, what it recovers after damage, and what it
 * reports when the disk refuses. Each test has its own folder, and a new process is imitated by
 * loading the module again, which drops the cached values and forces a read from disk.
 */
import {
  mkdtempSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  statSync,
  truncateSync,
  writeFileSync,
} from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'

let folder: string
let path: string
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'store-'))
  path = join(folder, 'storage.json')
})
afterEach(() => rmSync(folder, { recursive: true }))

/** The store as a new process opens it. */
async function open() {
  vi.resetModules()
  return (await import('./storage')).openStorage(path)
}

it('keeps texts in a file that only its owner may read', async () => {
  const store = await open()
  await store.set('a', 5)
  expect(readFileSync(path, 'utf8')).toBe('{\n    "a": "5"\n}')
  expect(statSync(path).mode & 0o777).toBe(0o600)
  // 'toString' finds nothing because the values are kept in an object without a prototype.
  expect([await store.get('a'), await store.get('toString')]).toEqual(['5', undefined])
})

it('gives texts, whatever somebody has written into the file', async () => {
  writeFileSync(path, '{ "a": { "b": [1] }, "c": null, "d": "text" }')
  expect(await (await open()).getAll()).toEqual({ a: '{"b":[1]}', d: 'text' })
})

it('empties a value in memory only', async () => {
  const store = await open()
  await store.set('a', 1)
  await store.empty('a')
  expect(await store.get('a')).toBe('')
  // empty does not write, so the file still has the value; a later set would write the emptied one
  // too.
  expect(await (await open()).get('a')).toBe('1')
})

it.each([
  ['torn', () => truncateSync(path, 9)],
  ['emptied', () => truncateSync(path, 0)],
  ['overwritten', () => writeFileSync(path, '[1]')],
])(
  'goes back to the version before when the file is %s, and keeps the damaged one',
  async (_, damage) => {
    const store = await open()
    await store.set('a', 1)
    await store.set('b', 2)
    damage()
    const again = await open()
    // The second write moved the file with only 'a' aside as the version before, so 'b' is lost.
    // '[1]' is valid JSON but no record, and counts as damaged as well.
    expect(await again.getAll()).toEqual({ a: '1' })
    await again.set('c', 3)
    expect(JSON.parse(readFileSync(path, 'utf8'))).toEqual({ a: '1', c: '3' })
    expect(readdirSync(folder)).toContain('storage.json.damaged')
  },
)

async function written() {
  const store = await open()
  await store.set('a', 1)
  await store.set('b', 2)
  return store
}

it('leaves nothing of a store that was cleared', async () => {
  await (await written()).clear()
  // Clearing writes too, which sets the old values aside as the version before; they must be
  // removed after that.
  expect([readdirSync(folder), readFileSync(path, 'utf8')]).toEqual([['storage.json'], '{}'])
})

it.each([
  ['was deleted', () => rmSync(path), {}],
  ['a crash has left half replaced', () => renameSync(path, `${path}.new`), { a: '1' }],
])('finds what it should of a store that %s, at every start', async (_, remove, values) => {
  await written()
  remove()
  expect(await (await open()).getAll()).toEqual(values)
  // The first start has moved or deleted files, and the second must come to the same result.
  expect(await (await open()).getAll()).toEqual(values)
})

it('tells while the disk refuses what is chosen, and when it takes it again', async () => {
  path = join(folder, 'full', 'storage.json')
  const store = await open()
  // Loads the values while the folder is merely absent, before a file takes its place.
  await store.getAll()
  const told: boolean[] = []
  // Imported after open, which resets the modules; an earlier import would be a different bus from
  // the store's.
  const { bind } = await import('./bus')
  bind('storage/refused', (error) => void told.push(error !== ''))
  // A plain file under the folder's name makes creating the folder fail, and with it the write.
  writeFileSync(join(folder, 'full'), '')
  await expect(store.set('a', 1)).rejects.toThrow()
  rmSync(join(folder, 'full'))
  await store.set('b', 2)
  await store.set('c', 3)
  // The write of 'b' ends the refusal, and that of 'c' has nothing more to tell.
  await vi.waitFor(() => expect(told).toEqual([true, false]))
  // The refused value stayed in memory and reached the disk together with 'b'.
  expect(await (await open()).get('a')).toBe('1')
})
