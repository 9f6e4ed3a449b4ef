/*
 * Checks how changes to one family of records survive lost, late, outdated and malformed answers.
 * `start` seeds an in-memory service and loads it through `recordsOf`; a test then distorts the
 * service with `onAnswer`, `refuses` or `isDown`, and compares what is stored with what was last
 * shown. `onAnswer` runs after a write has taken effect, so an error thrown there means a lost
 * answer, not a lost write, and `undefined` leaves the answer as it is. Waiting runs on a fake
 * clock: a change awaited without advancing it must need no pause.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { type AnyRecord, service } from './fakeService'
import { recordsOf, unsavedChanges } from './recordsOf'
import { Refusal } from './refusal'

vi.mock('./request', async () => ({ send: (await import('./fakeService')).send }))
vi.mock('../utils/log', () => ({ log: () => undefined }))

/**
 * Stored values are JSON text in base64. A value such as "busy", which is not made this way,
 * stands for one that cannot be read.
 */
const value = (text: string) => btoa(JSON.stringify(text))
const record = (id: string, text = id) => ({ id, name: id, value: value(text) })

/** A service with these records, and a terminal that has loaded them. */
async function start(...records: AnyRecord[]) {
  service.records = { 7: records }
  const shown: string[][] = []
  const terminal = recordsOf({ pid: '7' }, (all) => shown.push(all.map((each) => each.value)))
  await terminal.load()
  // A function, so that each use sees what the service has at that moment.
  return { ...terminal, shown, records: () => service.records[7]! }
}

beforeEach(() => {
  // The clock starts at 0 for each test. The modules are not loaded anew, however, so
  // `unsavedChanges` is shared by all tests here, and a change left unfinished would spoil later
  // counts.
  vi.useFakeTimers({ now: 0 })
  Object.assign(service, {
    isDown: false,
    refuses: () => false,
    writes: [],
    onAnswer: () => undefined,
  })
})

test('a change keeps what the same user has changed elsewhere', async () => {
  const { change, records, shown } = await start(record('a'), record('b'))
  records().push(record('c'))
  records()[0]!.value = value('new')
  // The page has not seen the two edits above. Since the change reads the service first and sends
  // only b, both survive, and the page is shown them afterwards.
  await change(({ update }) => update('b', () => ({ value: value('changed') })))
  expect(records().map((each) => each.value)).toEqual(['new', 'changed', 'c'].map(value))
  expect(shown.at(-1)).toEqual(['new', 'changed', 'c'].map(value))
})

test('a change waits for the one before it in its family, and for no other', async () => {
  const { change, records } = await start(record('a'), record('b'))
  let answer = () => {}
  service.onAnswer = (operation) =>
    operation === 'delete' ? new Promise<void>((resolve) => (answer = resolve)) : undefined
  const other = recordsOf({ pid: '8' })
  service.records[8] = [record('x')]
  const done = [
    change((stored) => stored.delete('a')),
    change(({ update }) => update('b', () => ({ value: value('c') }))),
  ]
  await other.change(({ update }) => update('x', () => ({ value: value('y') })))
  await vi.advanceTimersByTimeAsync(50_000)
  // The deletion has been sent but not answered, so the update of b is still held back, while
  // family 8 has its own turn. The two unfinished changes of family 7 give the count of 2.
  expect(service.writes.map(({ id }) => id)).toEqual(['a', 'x'])
  expect(unsavedChanges.value).toBe(2)
  answer()
  await Promise.all(done)
  expect([records(), unsavedChanges.value]).toEqual([[{ ...record('b'), value: value('c') }], 0])
})

test.each([
  ['no records', () => ({ items: [] })],
  ['one less', () => ({ items: [record('b')] })],
  ['no value', () => ({ items: [{ id: 'a', name: 'a' }, record('b')] })],
  ['null', () => ({ items: [{ ...record('a'), value: null }, record('b')] })],
  ['no text', () => ({ items: [{ ...record('a'), value: 'busy' }, record('b')] })],
])('answers with %s cost nothing: a change waits until there is a better one', async (_, odd) => {
  const { load, change, records, shown } = await start(record('a'), record('b'))
  service.onAnswer = (operation) => (operation === 'get' ? odd() : undefined)
  await load()
  await load()
  // Compared as sets, because only the presence of both values matters here, not their order.
  expect(new Set(shown.at(-1))).toEqual(new Set([value('a'), value('b')]))

  const found: string[] = []
  const changed = change(async (stored) => {
    found.push(...stored.records.map(({ id }) => id).toSorted())
    await stored.update('b', () => ({ value: value('c') }))
  })
  // Nine seconds stay below the ten after which something missing is believed. Once the answers
  // are good again, the next look, at most 500 ms later, lets the change go on.
  await vi.advanceTimersByTimeAsync(9_000)
  expect(service.writes).toEqual([])
  service.onAnswer = () => undefined
  await vi.advanceTimersByTimeAsync(1_000)
  await changed
  expect(found).toEqual(['a', 'b'])
  expect(records()).toEqual([record('a'), { ...record('b'), value: value('c') }])
})

test('what is missing for ten seconds is believed, and what this terminal has emptied at once', async () => {
  const { change } = await start()
  // However its clock is put right meanwhile.
  vi.setSystemTime(-8 * 3_600_000)
  const begun = change(({ add }) => add({ name: 'a', value: '' }))
  await vi.advanceTimersByTimeAsync(9_999)
  expect(service.writes).toEqual([])
  await vi.advanceTimersByTimeAsync(1)
  const id = await begun
  // From here on the clock stands still. If one of these changes waited, its timer would not fire
  // and the test would hang; the last line confirms that no time has passed. Even the family
  // emptied by the deletion needs no waiting, as this terminal emptied it.
  await change(({ update }) => update(id, () => ({ value: value('b') })))
  await change(({ update }) => update(id, () => ({ value: '' })))
  await change((stored) => stored.delete(id))
  await change(({ add }) => add({ name: 'c' }))
  expect(performance.now()).toBe(10_000)
})

test('a write whose answer is lost is judged by what is stored, once that can be read', async () => {
  const { change, records } = await start(record('a'))
  service.onAnswer = (operation) => {
    if (operation === 'get') return undefined
    // The record is stored, but for a minute nothing can be read to prove it. The change has to
    // keep asking and stay counted as unsaved, neither failing nor sending the record again.
    service.isDown = true
    setTimeout(() => (service.isDown = false), 60_000)
    throw new Error('lost')
  }
  const added = change(({ add }) => add({ name: 'b', value: value('b') }))
  await vi.advanceTimersByTimeAsync(59_000)
  expect(unsavedChanges.value).toBe(1)
  await vi.advanceTimersByTimeAsync(11_000)
  // The answer with the id was lost, so the id has to come from the record found in the service.
  expect(await added).toBe(records()[1]!.id)
  expect(records()).toHaveLength(2)
})

test('a write that was lost is made anew, of what another terminal has stored meanwhile', async () => {
  const { change, records } = await start(record('a', 'one'))
  const textOf = (stored: AnyRecord) => JSON.parse(atob(stored.value!)) as string
  service.onAnswer = (operation) => {
    if (operation !== 'update') return
    service.onAnswer = () => undefined
    // Another terminal overwrites the lost write. On the next look the stored "two" is not what
    // the edit would make of it, "two, more", so the write counts as not done. The edit is applied
    // afresh to "two"; resending the first fields would restore "one, more" and lose the other
    // terminal's choice.
    records()[0] = record('a', 'two')
    throw new Error('lost')
  }
  const more = (stored: AnyRecord) => ({ value: value(`${textOf(stored)}, more`) })
  const changed = change(({ update }) => update('a', more))
  await vi.advanceTimersByTimeAsync(10_000)
  await changed
  expect(textOf(records()[0]!)).toBe('two, more')
})

test('a change that a server makes long after its connection has ended is not made again', async () => {
  const { change, records } = await start(record('a', 'one'))
  service.onAnswer = (operation) => {
    if (operation !== 'update') return
    // Takes the write out again and puts it back after six seconds. A look before that would find
    // "one" and send "two" a second time, so the pause after a lost answer has to be longer.
    const [late] = records().splice(0, 1, record('a', 'one'))
    setTimeout(() => records().splice(0, 1, late!), 6_000)
    throw new Error('lost')
  }
  const changes = ['two', 'three'].map((text) =>
    change(({ update }) => update('a', () => ({ value: value(text) }))),
  )
  await vi.advanceTimersByTimeAsync(10_000)
  // By now "two" has arrived and been recognised, and "three" has been sent and is late in its
  // turn. That makes two writes, with "one" stored for the moment.
  expect([service.writes.length, records()]).toEqual([2, [record('a', 'one')]])
  await vi.advanceTimersByTimeAsync(10_000)
  await Promise.all(changes)
  expect([service.writes.length, records()]).toEqual([2, [record('a', 'three')]])
})

test('what this terminal has emptied and filled again is not believed to be empty', async () => {
  const { change, records } = await start(record('a'))
  // The list is emptied and then filled. The filling has to cancel the memory of the emptying, or
  // the answer without a value below would be taken for an empty list at once.
  for (const text of ['', value('b')])
    await change(({ update }) => update('a', () => ({ value: text })))
  service.onAnswer = (operation) => {
    if (operation !== 'get') return undefined
    service.onAnswer = () => undefined
    return { items: [{ id: 'a', name: 'a' }] }
  }
  const found: string[] = []
  const changed = change(async (stored) => found.push(...stored.records.map((each) => each.value)))
  await vi.advanceTimersByTimeAsync(10_000)
  await changed
  expect([found, records()[0]!.value]).toEqual([[value('b')], value('b')])
})

test.each([
  ['without it', []],
  ['that cannot be read', [{ ...record('a'), value: 'busy' }]],
])('a list that was emptied here outlasts an answer %s', async (_, rest) => {
  const { change, records } = await start(record('a'), record('b'))
  await change(({ update }) => update('a', () => ({ value: '' })))
  await vi.advanceTimersByTimeAsync(20_000)
  const items = [record('b'), ...rest]
  service.onAnswer = (operation) => (operation === 'get' ? { items } : undefined)
  // The edit has to be given the empty text that was stored here, which makes "c". From a missing
  // value it would make "undefinedc".
  const filled = change(({ update }) =>
    update('a', (stored) => ({ value: value(`${stored.value}c`) })),
  )
  await vi.advanceTimersByTimeAsync(5_000)
  service.onAnswer = () => undefined
  await vi.advanceTimersByTimeAsync(5_000)
  await filled
  expect(records()[0]!.value).toBe(value('c'))
})

test('changes are made on those before them, whichever copy of the records answers meanwhile', async () => {
  const { change, records, shown } = await start(record('a', '1'), record('b'), record('c'))
  /** All that was ever stored. */
  const past = [structuredClone(records())]
  let looks = 0
  service.onAnswer = (operation) => {
    // The answers rotate through the newest state and the two before it, with the first state
    // where there are not that many. After d has been added, two of these three lack d, and the
    // oldest still has b.
    if (operation === 'get') return { items: past.at(-1 - (looks++ % 3)) ?? past[0] }
    past.push(structuredClone(records()))
    return undefined
  }
  const more = (text: string) => (stored: AnyRecord) => ({
    value: value(`${JSON.parse(atob(stored.value!))}${text}`),
  })
  for (const text of ['2', '3', '4']) await change(({ update }) => update('a', more(text)))
  await change((stored) => stored.delete('b'))
  const added = change(({ add }) => add({ name: 'd', value: '' }))
  await vi.advanceTimersByTimeAsync(3_000)
  const id = await added
  for (const text of ['5', '6']) {
    const changed = change(async ({ update, records: stored }) => {
      // Neither the deleted b nor a list without d may come back from an older copy, as the next
      // text would then be added to outdated records.
      expect(stored.map((each) => each.id)).toEqual(['a', 'c', id])
      await update('a', more(text))
    })
    await vi.advanceTimersByTimeAsync(3_000)
    await changed
  }
  expect(shown.at(-1)).toEqual([value('123456'), value('c'), ''])
  expect(records().map((each) => each.value)).toEqual(shown.at(-1))
})

test('records stand as they were placed, then as they were made, in whatever order they are answered', async () => {
  const made = ['9', '10', '11', '12'].map((id) => record(id))
  Object.assign(made[2]!, { sort: 1 })
  // A position may also arrive as text. 9 and 12 have none and follow by id in numeric order;
  // compared as text, 12 would come before 9.
  Object.assign(made[1]!, { sort: '2' })
  const { shown } = await start(...made.toReversed())
  expect(shown.at(-1)).toEqual(['11', '10', '9', '12'].map(value))
})

test('what was added twice is there once; a twin that stays hides nothing', async () => {
  const { change, records, shown } = await start(record('a'))
  service.onAnswer = (operation) => {
    // Puts a copy of the new record in front of it, as if the request had arrived twice. `shown`
    // has one entry after the load, hence the id a1. That copy is the first of the twins, so it
    // stays and the record whose id was answered is deleted.
    if (operation === 'add')
      records().splice(1, 0, { ...records().at(-1)!, id: `a${shown.length}` })
  }
  const add = () => change((stored) => stored.add({ name: 'b', value: value('b') }))
  expect(await add()).toBe('a1')
  expect(records().map((each) => each.id)).toEqual(['a', 'a1'])
  service.refuses = (operation) => operation === 'delete'
  // The deletion of the twin is refused now, which must not fail the addition: a, a1, the new
  // record and its copy make four.
  await add()
  expect(shown.at(-1)).toHaveLength(4)
})

test('of a name that two terminals choose at once there is one record, with the later choice', async () => {
  service.records = { 7: [record('a')] }
  const family = { pid: '7', hasUniqueNames: true }
  // Each call of `recordsOf` has its own knowledge and its own queue, so the two act like separate
  // terminals. With unique names a record is sought by name alone: each side keeps the first one,
  // deletes others of that name, and writes its fields into the one that stays.
  const choose = (text: string) =>
    recordsOf(family).change(({ add }) => add({ name: 'columns', value: value(text) }))
  const chosen = Promise.all([choose('one'), choose('two')])
  await vi.advanceTimersByTimeAsync(10_000)
  await chosen
  // For an array `toMatchObject` also demands the same length, so a second "columns" would fail.
  expect(service.records[7]).toMatchObject([record('a'), { name: 'columns' }])
})

test('a record that is gone cannot be changed, but deleted', async () => {
  const { change, records } = await start(record('a'), record('b'))
  records().pop()
  // The change rejects while the clock is being advanced. Both are awaited together so that the
  // rejection has a handler by then.
  await expect(
    Promise.all([
      change(({ update }) => update('b', () => ({ name: 'c' }))),
      vi.advanceTimersByTimeAsync(10_000),
    ]),
  ).rejects.toThrow('gone')
  // Nothing is sent for this one: a record already known to be gone counts as deleted.
  await change((stored) => stored.delete('b'))
  expect(records()).toEqual([record('a')])
})

test('an answer from before a write does not undo it', async () => {
  const { load, change, shown } = await start(record('a'))
  let answer = () => {}
  service.onAnswer = (operation) => {
    // Only the first question, that of `load`, is held back; the reads of the change below are
    // answered normally. The load therefore begins before the write and ends after it.
    service.onAnswer = () => undefined
    return operation === 'get' ? new Promise<void>((resolve) => (answer = resolve)) : undefined
  }
  const loaded = load()
  await change(({ update }) => update('a', () => ({ value: value('b') })))
  answer()
  await loaded
  expect(shown.at(-1)).toEqual([value('b')])
})

test('a change that is refused for its old token is sent again at once', async () => {
  const { change, records } = await start(record('a'))
  service.refuses = (operation) => {
    if (operation !== 'update') return false
    service.refuses = () => false
    throw new Refusal('old', 2)
  }
  await change(({ update }) => update('a', () => ({ value: value('b') })))
  // The refused attempt counts as a write too, hence 2. A refusal proves that the server is not at
  // work on the write, so the pause that follows a lost answer is skipped and the clock need not
  // move.
  expect([service.writes.length, records()[0]!.value]).toEqual([2, value('b')])
})

test('a refused change fails at once, and nothing is sent while the service is silent', async () => {
  const { change } = await start(record('a'))
  const refused = () => change(({ update }) => update('a', () => ({ value: '' })))
  service.refuses = (operation) => operation === 'update'
  await expect(refused()).rejects.toThrow('refused')
  // From the write on it refuses everything.
  service.refuses = () => service.writes.length > 1
  await expect(refused()).rejects.toThrow('refused')
  Object.assign(service, { isDown: true, writes: [] })
  // Before it writes, a change reads once without patience, so a silent service fails it there and
  // the deletion is not sent.
  await expect(change((stored) => stored.delete('a'))).rejects.toThrow('down')
  expect(service.writes).toEqual([])
})
