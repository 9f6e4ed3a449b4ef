import type { UserDataRecord } from '@/contract/server'
import { identityOf, keyOf } from '@/dictionaries/identity/securities'
import { isHQ } from '../flags'
import { failureText } from '../utils/failureText'
import { log } from '../utils/log'
import { onFirstUse } from '../utils/onFirstUse'
import { zuf } from '../zuf'
import { boardFieldService } from './boardLayouts'
import { decodeIds, encodeIds, keepUnknown } from './idList'
import { families, recordsOf } from './request'
import {
  announceGroups,
  DEFAULT_GROUP,
  type IndividualOperation,
  type OptionalGroup,
  type Watched,
} from './watchListGroups'

export { DEFAULT_GROUP, type IndividualOperation, type OptionalGroup, type Watched }

/** Shown to who has not chosen anything yet. */
const defaultIds = ['264172', '1', '1055', '3145', '303968']

interface KeptGroup extends OptionalGroup {
  ids: string[]
}

const records = recordsOf(families.watchLists)
const kept = new Map<string, KeptGroup>()

const idOf = ({ secuid }: Pick<Watched, 'secuid'>) => String(secuid)

/** In the order of the ids, whatever the order of the answer. */
function inOrder(ids: readonly string[], found: readonly Watched[]): Watched[] {
  const byId = new Map(found.map((security) => [idOf(security), security]))
  return ids.flatMap((id) => byId.get(id) ?? [])
}

const lookUp = async (ids: string[]) =>
  ids.length ? inOrder(ids, await zuf.api.fin.plate.getSecurityBySecuid(ids)) : []

/** A group whose securities cannot be looked up keeps its ids, and shows those that the page knows already. */
async function read({ id, name, value }: UserDataRecord): Promise<KeptGroup> {
  const group: KeptGroup = { id, name, ids: [], items: [] }
  try {
    group.ids = decodeIds(value)
    if (!group.ids.length && name === DEFAULT_GROUP) {
      group.ids = defaultIds
      await records.update(id, { name, value: encodeIds(defaultIds) })
    }
    return { ...group, items: await lookUp(group.ids) }
  } catch (error) {
    log(`The watch list ${id} could not be read: ${failureText(error)}`, 'error')
    // What cannot even be decoded will be no better the next time.
    const isPartial = group.ids.length > 0
    return { ...group, items: inOrder(group.ids, kept.get(id)?.items ?? []), isPartial }
  }
}

function keepAll(groups: readonly KeptGroup[]) {
  kept.clear()
  for (const group of groups) kept.set(group.id, group)
}

/** What a group shall hold, each once. New securities become what the code table says of them; it must know them. */
async function identify(items: readonly Watched[]): Promise<Watched[]> {
  const unknown = items.filter(({ secuid }) => !secuid).map((item) => keyOf(item))
  const found = unknown.length ? await zuf.api.fin.plate.getSecurityByHsCode(unknown) : []
  const byIdentity = new Map(found.map((security) => [identityOf(security), security]))
  const identified = items.map((item) => {
    const security = item.secuid ? item : byIdentity.get(identityOf(item))
    if (!security) throw new Error(`The code table does not know ${keyOf(item)}`)
    return [idOf(security), security] as const
  })
  return [...new Map(identified).values()]
}

/** The user's watch lists on the user-record service. Every operation fails when the service does. */
const storedOnServer = {
  async load(): Promise<{ groups: OptionalGroup[]; isWhole: boolean }> {
    const stored = await records.get()
    if (!stored.length) {
      const id = await records.add({ id: '0', name: DEFAULT_GROUP })
      stored.push({ id, name: DEFAULT_GROUP, value: '' } as UserDataRecord)
    }
    const groups = await Promise.all(stored.map(read))
    keepAll(groups)
    return { groups, isWhole: !groups.some(({ isPartial }) => isPartial) }
  },

  async reload(id: string): Promise<OptionalGroup | undefined> {
    const record = (await records.get()).find((each) => String(each.id) === id)
    const group = record && (await read(record))
    if (group) kept.set(id, group)
    return group
  },

  async add(name: string, securities: Watched[] = []): Promise<OptionalGroup> {
    const items = await identify(securities)
    const ids = items.map(idOf)
    const id = await records.add({ id: '0', name, ...(ids.length && { value: encodeIds(ids) }) })
    const group = { id, name, ids, items }
    kept.set(id, group)
    return group
  },

  /** Writes the securities of a group in their new order, and answers them as they now stand. */
  async save(id: string, name: string, securities: Watched[]): Promise<Watched[]> {
    const items = await identify(securities)
    const before = kept.get(id)
    const known = new Set(before?.items.map(idOf))
    const ids = keepUnknown(before?.ids ?? [], known, items.map(idOf))
    await records.update(id, { name, value: encodeIds(ids) })
    kept.set(id, { id, name, ids, items })
    return items
  },

  async rename(id: string, name: string) {
    await records.update(id, { name })
    const group = kept.get(id)
    // The page shows the same record, and hears only of what it changes itself.
    if (group) kept.set(id, { ...group, name })
  },

  /** One after another, so that a lost line leaves a beginning of the new order. */
  async sort(ids: readonly string[]) {
    for (const [index, id] of ids.entries()) await records.update(id, { sort: index + 1 })
    keepAll(ids.flatMap((id) => kept.get(id) ?? []))
  },

  async remove(id: string) {
    await records.delete(id)
    kept.delete(id)
    // The layout of the group's board has no other owner.
    void boardFieldService.deleteSectorFields(id)
  },

  individualOperation: (type: IndividualOperation, groupName?: string) =>
    announceGroups([...kept.values()], type, groupName),
}

export type WatchListService = typeof storedOnServer

export const watchListService: WatchListService = isHQ
  ? onFirstUse(storedOnServer, async () => (await import('./local/watchLists')).UserSectorLocal)
  : storedOnServer
