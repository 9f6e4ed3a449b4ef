import type { UserDataRecord } from '@/contract/server'
import { identityOf, keyOf } from '@/dictionaries/identity/securities'
import { isHQ } from '../flags'
import { logFailure } from '../utils/logFailure'
import { onFirstUse } from '../utils/onFirstUse'
import { zuf } from '../zuf'
import { boardFieldService } from './boardLayouts'
import { decodeIds, encodeIds } from './idList'
import { recordsOf, type Stored } from './recordsOf'
import { families } from './request'
import { DEFAULT_GROUP, type OptionalGroup, type Watched } from './watchListGroups'

export { DEFAULT_GROUP, type OptionalGroup, type Watched }

/** Shown to who begins with an empty default list. */
const defaultIds = ['264172', '1', '1055', '3145', '303968']

/** What stands for the default list until the service has one: its name is its id then. */
const firstList = { id: DEFAULT_GROUP, name: DEFAULT_GROUP, value: '' } as UserDataRecord

/** A watch list's own change: it is handed what the list holds at that moment, and what the user lists anew. */
export type ListChange = (held: Watched[], added: readonly Watched[]) => Watched[]

/**
 * The user's watch lists, wherever they are kept. Every operation fails when its service does, and for securities that it
 * does not know.
 */
export interface WatchListService {
  /** `show` gets the lists now, and whenever they have changed. */
  load(show: (groups: OptionalGroup[]) => void): Promise<unknown>
  /** Answers the new list's id. */
  add(name: string, securities?: readonly Watched[]): Promise<string>
  save(id: string, change: ListChange, added?: readonly Watched[]): Promise<unknown>
  rename(id: string, name: string): Promise<unknown>
  sort(ids: readonly string[]): Promise<unknown>
  remove(id: string): Promise<unknown>
}

const idOf = ({ secuid }: Pick<Watched, 'secuid'>) => String(secuid)

/** What the code table said of each id. Of some it knows nothing. */
const known = new Map<string, Watched | undefined>()

const securitiesOf = (ids: readonly string[]) => ids.flatMap((id) => known.get(id) ?? [])

async function lookUp(ids: readonly string[]) {
  const unknown = ids.filter((id) => !known.has(id))
  if (!unknown.length) return
  const found = await zuf.api.fin.plate.getSecurityBySecuid(unknown)
  for (const id of unknown) known.set(id, undefined)
  for (const security of found) known.set(idOf(security), security)
}

const isDefault = ({ name }: UserDataRecord) => name === DEFAULT_GROUP

/** Whoever has emptied the default list here wants it so: only the next start fills it. */
let wasEmptied = false

function idsOf(record: UserDataRecord): string[] {
  const ids = decodeIds(record.value)
  return ids.length || wasEmptied || !isDefault(record) ? ids : defaultIds
}

async function groupOf(record: UserDataRecord): Promise<OptionalGroup> {
  const { id, name } = record
  try {
    const ids = idsOf(record)
    const isPartial = await lookUp(ids).then(
      () => false,
      () => true,
    )
    return { id, name, items: securitiesOf(ids), isPartial }
  } catch (error) {
    // What cannot be decoded will be no better the next time.
    logFailure(`The watch list ${id} could not be read`, error)
    return { id, name, items: [] }
  }
}

let tell: (groups: OptionalGroup[]) => void = () => {}

/** Only securities that the code table knows can be kept. */
async function identify(securities: readonly Watched[]): Promise<Watched[]> {
  const unknown = securities.filter(({ secuid }) => !secuid).map((item) => keyOf(item))
  const found = unknown.length ? await zuf.api.fin.plate.getSecurityByHsCode(unknown) : []
  const byIdentity = new Map(found.map((security) => [identityOf(security), security]))
  return securities.map((item) => {
    const security = item.secuid ? item : byIdentity.get(identityOf(item))
    if (!security) throw new Error(`The code table does not know ${keyOf(item)}`)
    if (!known.get(idOf(security))) known.set(idOf(security), security)
    return security
  })
}

const records = recordsOf(families.watchLists, async (stored) => {
  const lists = stored.length ? stored : [firstList]
  const defaultFirst = lists.toSorted((one, other) => +isDefault(other) - +isDefault(one))
  tell(await Promise.all(defaultFirst.map(groupOf)))
})

const begin = async ({ records: stored, add }: Stored) =>
  stored.length ? undefined : { ...firstList, id: await add({ name: DEFAULT_GROUP }) }

const change = <T>(run: (stored: Stored) => Promise<T>, ready?: Promise<unknown>) =>
  records.change(async (stored) => {
    const first = await begin(stored)
    return run({ ...stored, records: first ? [first] : stored.records })
  }, ready)

const storedOnServer: WatchListService = {
  async load(show) {
    tell = show
    if (!(await records.load()).length) void records.begin(begin)
  },

  add(name, securities = []) {
    const identifying = identify(securities)
    return change(async ({ add }) => {
      const value = encodeIds((await identifying).map(idOf))
      return add({ name, ...(value && { value }) })
    }, identifying)
  },

  save(id, edit, added = []) {
    const identifying = identify(added)
    return change(async ({ records: stored, update }) => {
      const list = stored.find((each) => [each.id, each.name].includes(id))
      if (!list) throw new Error(`The watch list ${id} is gone`)
      const identified = await identifying
      await update(list.id, (record) => {
        // A security that could not be looked up has only its id, and keeps its place.
        const held = idsOf(record).map((secuid) => known.get(secuid) ?? ({ secuid } as Watched))
        const ids = new Set(edit(held, identified).map(idOf))
        wasEmptied ||= isDefault(record) && !ids.size
        return { name: record.name, value: encodeIds([...ids]) }
      })
    }, identifying)
  },

  rename: (id, name) => change(({ update }) => update(id, () => ({ name }))),

  /** Writes one list after another, so that a lost line leaves a beginning of the new order. */
  sort: (ids) =>
    change(async ({ records: stored, update }) => {
      const present = ids.filter((id) => stored.some((record) => record.id === id))
      for (const [index, id] of present.entries()) await update(id, () => ({ sort: index + 1 }))
    }),

  async remove(id) {
    await change((stored) => stored.delete(id))
    // The layout of the group's board has no other owner.
    void boardFieldService.deleteSectorFields(id)
  },
}

export const watchListService: WatchListService = isHQ
  ? onFirstUse(storedOnServer, async () => (await import('./local/watchLists')).UserSectorLocal)
  : storedOnServer
