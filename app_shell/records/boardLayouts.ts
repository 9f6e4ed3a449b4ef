import type { UserDataRecord } from '@/contract/server'
import { type BoardField, quoteBoardTableFields } from '@/dictionaries/fields/boardColumns'
import { boardFieldSets, findBoardSet } from '@/dictionaries/fields/boardSets'
import { isHQ } from '../flags'
import { onFirstUse } from '../utils/onFirstUse'
import { together } from '../utils/together'
import { untilAllEnd } from '../utils/untilAllEnd'
import { decodeBody, encodeBody } from './jsonBody'
import { recordsOf } from './recordsOf'
import { families } from './request'

/** A user's columns as they are stored. */
export interface BoardFieldLayout {
  Fields: { name: string | null; id: string }[]
  FrozenColumnCount?: number
}

export interface BoardLayout {
  fields: readonly BoardField[]
  /** How many columns stay in view at the left. */
  fixedColumnLen: number
}

interface KeptLayout {
  /** The categories that share the layout, joined by ",", or the id of a watch list. */
  name: string
  value: BoardFieldLayout
}

/** Where layouts are kept. */
export interface LayoutStore {
  /** `show` gets the layouts now, and whenever they have changed. */
  load(show: (layouts: KeptLayout[]) => void): Promise<unknown>
  /** Replaces the layout of a category, or adds one with this name. */
  write(category: string, name: string, layout: BoardFieldLayout): Promise<unknown>
  delete(name: string): Promise<unknown>
}

const FROZEN_COLUMNS = isHQ ? 4 : 3

function isLayout(body: unknown): body is BoardFieldLayout {
  const { Fields, FrozenColumnCount } = (body ?? {}) as Partial<BoardFieldLayout>
  return Array.isArray(Fields) && Fields.every(Boolean) && Number.isInteger(FrozenColumnCount ?? 0)
}

/** A layout that cannot be read is left as it is: the next choice makes a new one. */
const layoutsIn = (records: readonly UserDataRecord[]) =>
  records.flatMap((record) => {
    const value = decodeBody(record)
    return isLayout(value) ? { id: record.id, name: String(record.name), value } : []
  })

const findLayout = <Layout extends KeptLayout>(layouts: readonly Layout[], category: string) =>
  layouts.find(({ name }) => name.split(',').includes(category))

let tell: (layouts: KeptLayout[]) => void = () => {}

const records = recordsOf(families.boardLayouts, (stored) => tell(layoutsIn(stored)))

interface Choice {
  category: string
  name: string
  layout: BoardFieldLayout
}

/** What is chosen for several boards at once is one change. */
const writeTogether = together((choices: Choice[]) =>
  records.change(({ records: stored, add, update }) => {
    const layouts = layoutsIn(stored)
    const writes = choices.map(async ({ category, name, layout }) => {
      const fields = { name, value: encodeBody(layout) }
      const old = findLayout(layouts, category)
      await (old ? update(old.id, () => fields) : add(fields))
    })
    return untilAllEnd(writes)
  }),
)

const storedOnServer: LayoutStore = {
  load(show) {
    tell = show
    return records.load()
  },
  write: (category, name, layout) => writeTogether({ category, name, layout }),
  delete: (name) =>
    records.change(async (stored) => {
      const old = stored.records.find((record) => record.name === name)
      if (old) await stored.delete(old.id)
    }),
}

const store = isHQ
  ? onFirstUse(storedOnServer, async () => (await import('./local/boardLayouts')).localLayouts)
  : storedOnServer

let kept: KeptLayout[] = []
let isRead = false
let reading: Promise<void> | undefined

function show(layouts: KeptLayout[]) {
  kept = layouts
  isRead = true
}

/** A column that no longer exists is left out, the rest of the layout stays. */
function restore({ Fields, FrozenColumnCount }: BoardFieldLayout, own: readonly BoardField[]) {
  const known = [...own, ...quoteBoardTableFields]
  const fields = Fields.flatMap(
    ({ id, name }) => known.find((field) => field.id === id && field.name === (name ?? '')) ?? [],
  )
  return { fields, fixedColumnLen: FrozenColumnCount ?? FROZEN_COLUMNS }
}

/** Categories that share a built-in set share the user's layout too. */
function recordName(category: string): string {
  const set = boardFieldSets.find(
    ({ category: { value } }) => value !== 'optional' && value.includes(Number(category)),
  )
  return set ? String(set.category.value) : category
}

/** The columns that the user chose for boards. */
export const boardFieldService = {
  async getTableFields(): Promise<void> {
    await store.load(show)
  },

  /** Nothing once the layouts are there. Those who wait share one request; after a failure the next one asks again. */
  whenRead(): Promise<void> | undefined {
    if (isRead) return undefined
    return (reading ??= boardFieldService.getTableFields().finally(() => (reading = undefined)))
  },

  /** Boards of watch lists have the list's id as their category. */
  getFieldsByCategory(category: string | number, isOptional = false): BoardLayout {
    const set = findBoardSet(isOptional ? 'optional' : Number(category))
    const stored = findLayout(kept, String(category))?.value
    const layout = stored && restore(stored, set.fields)
    if (layout?.fields.length) return layout
    return { fields: set.fields, fixedColumnLen: set.fixedColumnLen ?? FROZEN_COLUMNS }
  },

  async updateFieldsByCategory(layout: BoardLayout & { category: string | number }): Promise<void> {
    // Boards hear of changes only after a first load.
    await boardFieldService.whenRead()
    const { category, fields, fixedColumnLen } = layout
    await store.write(String(category), recordName(String(category)), {
      Fields: fields.map(({ id, name }) => ({ name, id })),
      FrozenColumnCount: fixedColumnLen,
    })
  },

  deleteSectorFields: (name: string) => store.delete(name),
}
