import { type BoardField, quoteBoardTableFields } from '@/dictionaries/fields/boardColumns'
import { boardFieldSets, findBoardSet } from '@/dictionaries/fields/boardSets'
import { isHQ } from '../flags'
import { inTurn } from '../utils/inTurn'
import { onFirstUse } from '../utils/onFirstUse'
import { decodeBody, encodeBody } from './jsonBody'
import { families, recordsOf } from './request'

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
  id: string
  /** The categories that share the layout, joined by ",", or the id of a watch list. */
  name: string
  value: BoardFieldLayout
}

/** Where layouts are kept. */
export interface LayoutStore {
  read(): Promise<{ id: string; name: string; value: unknown }[]>
  /** Replaces the layout with an id, or adds a new one. Answers the layout's id. */
  write(name: string, layout: BoardFieldLayout, id?: string): Promise<string>
  delete(id: string): Promise<unknown>
}

const FROZEN_COLUMNS = isHQ ? 4 : 3

const records = recordsOf(families.boardLayouts)

const storedOnServer: LayoutStore = {
  read: async () =>
    (await records.get()).map((record) => ({
      id: String(record.id),
      name: String(record.name),
      value: decodeBody(record),
    })),
  async write(name, layout, id) {
    const body = { name, value: encodeBody(layout) }
    if (id === undefined) return records.add(body)
    await records.update(id, body)
    return id
  },
  delete: records.delete,
}

const store = isHQ
  ? onFirstUse(storedOnServer, async () => (await import('./local/boardLayouts')).localLayouts)
  : storedOnServer

let kept: KeptLayout[] = []
let isRead = false
let reading: Promise<void> | undefined

function isLayout(body: unknown): body is BoardFieldLayout {
  const { Fields, FrozenColumnCount } = (body ?? {}) as Partial<BoardFieldLayout>
  return Array.isArray(Fields) && Fields.every(Boolean) && Number.isInteger(FrozenColumnCount ?? 0)
}

const findKept = (category: string) => kept.find(({ name }) => name.split(',').includes(category))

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
  /** A layout that cannot be read is left as it is: the next choice makes a new one. */
  async getTableFields(): Promise<void> {
    kept = (await store.read()).filter((layout): layout is KeptLayout => isLayout(layout.value))
    isRead = true
  },

  /** Nothing once the layouts are there. Those who wait share one request; after a failure the next one asks again. */
  whenRead(): Promise<void> | undefined {
    if (isRead) return undefined
    return (reading ??= boardFieldService.getTableFields().finally(() => (reading = undefined)))
  },

  /** Boards of watch lists have the list's id as their category. */
  getFieldsByCategory(category: string | number, isOptional = false): BoardLayout {
    const set = findBoardSet(isOptional ? 'optional' : Number(category))
    const stored = findKept(String(category))?.value
    const layout = stored && restore(stored, set.fields)
    if (layout?.fields.length) return layout
    return { fields: set.fields, fixedColumnLen: set.fixedColumnLen ?? FROZEN_COLUMNS }
  },

  /** Only who knows all records can tell whether to add one; of two, the older would win at the next start. */
  updateFieldsByCategory: inTurn(
    async (layout: BoardLayout & { category: string | number }): Promise<void> => {
      await boardFieldService.whenRead()
      const { category, fields, fixedColumnLen } = layout
      const value: BoardFieldLayout = {
        Fields: fields.map(({ id, name }) => ({ name, id })),
        FrozenColumnCount: fixedColumnLen,
      }
      const name = recordName(String(category))
      const old = findKept(String(category))
      const id = await store.write(name, value, old?.id)
      kept = [...kept.filter((each) => each !== old), { id, name, value }]
    },
  ),

  async deleteSectorFields(name: string) {
    const layout = kept.find((each) => each.name === name)
    if (!layout) return
    await store.delete(layout.id)
    kept = kept.filter((each) => each !== layout)
  },
}
