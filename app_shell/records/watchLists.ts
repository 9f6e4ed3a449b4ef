import type { UserDataRecord } from '@/contract/server'
import { identityOf, keyOf } from '@/dictionaries/identity/securities'
import { isHQ } from '../flags'
import { logFailure } from '../utils/logFailure'
import { onFirstUse } from '../utils/onFirstUse'
import { zuf } from '../zuf'
import { boardFieldService } from './boardLayouts'
import { decodeIds, encodeIds, keepUnknown } from './idList'
import { families, recordsOf } from './request'
import { DEFAULT_GROUP, type OptionalGroup, type Watched } from './watchListGroups'

export { DEFAULT_GROUP, type OptionalGroup, type Watched }

/** Shown to who has not chosen anything yet. */
const defaultIds = ['264172', '1', '1055', '3145', '303968']

const records = recordsOf(families.watchLists)

const idOf = ({ secuid }: Pick<Watched, 'secuid'>) => String(secuid)

/** Puts securities into the order of the ids, whatever the order of the answer. */
function inOrder(ids: readonly string[], found: readonly Watched[]): Watched[] {
  const byId = new Map(found.map((security) => [idOf(security), security]))
  return ids.flatMap((id) => byId.get(id) ?? [])
}

const lookUp = async (ids: string[]) =>
  ids.length ? inOrder(ids, await zuf.api.fin.plate.getSecurityBySecuid(ids)) : []

/** A group whose securities cannot be looked up keeps its ids, and shows those that the page knows already. */
async function read(
  { id, name, value }: UserDataRecord,
  shown: readonly OptionalGroup[],
): Promise<OptionalGroup> {
  let ids: string[] | undefined
  try {
    ids = decodeIds(value)
    if (!ids.length && name === DEFAULT_GROUP) {
      ids = defaultIds
      await records.update(id, { name, value: encodeIds(defaultIds) })
    }
    return { id, name, ids, items: await lookUp(ids) }
  } catch (error) {
    logFailure(`The watch list ${id} could not be read`, error)
    const items = inOrder(ids ?? [], shown.find((group) => group.id === id)?.items ?? [])
    // What cannot even be decoded will be no better the next time.
    return { id, name, ids, items, isPartial: !!ids }
  }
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
  /** `shown`: what the page has until now. */
  async load(
    shown: readonly OptionalGroup[],
  ): Promise<{ groups: OptionalGroup[]; isWhole: boolean }> {
    const stored = await records.get()
    if (!stored.length) {
      const id = await records.add({ id: '0', name: DEFAULT_GROUP })
      stored.push({ id, name: DEFAULT_GROUP, value: '' } as UserDataRecord)
    }
    const groups = await Promise.all(stored.map((record) => read(record, shown)))
    return { groups, isWhole: !groups.some(({ isPartial }) => isPartial) }
  },

  async reload(group: OptionalGroup): Promise<OptionalGroup | undefined> {
    const record = (await records.get()).find(({ id }) => String(id) === group.id)
    return record && read(record, [group])
  },

  async add(name: string, securities: readonly Watched[] = []): Promise<OptionalGroup> {
    const items = await identify(securities)
    const ids = items.map(idOf)
    const id = await records.add({ id: '0', name, ...(ids.length && { value: encodeIds(ids) }) })
    return { id, name, ids, items }
  },

  /** Writes what a group shall hold, in its order, and answers what it then holds. */
  async save(
    { id, name, ids: stored, items: shown }: OptionalGroup,
    securities: readonly Watched[],
  ): Promise<Pick<OptionalGroup, 'ids' | 'items'>> {
    if (!stored) throw new Error(`The watch list ${id} cannot be read and is left as it is`)
    const items = await identify(securities)
    const ids = keepUnknown(stored, new Set(shown.map(idOf)), items.map(idOf))
    await records.update(id, { name, value: encodeIds(ids) })
    return { ids, items }
  },

  async rename(id: string, name: string) {
    await records.update(id, { name })
  },

  /** Writes one list after another, so that a lost line leaves a beginning of the new order. */
  async sort(ids: readonly string[]) {
    for (const [index, id] of ids.entries()) await records.update(id, { sort: index + 1 })
  },

  async remove(id: string) {
    await records.delete(id)
    // The layout of the group's board has no other owner.
    void boardFieldService.deleteSectorFields(id)
  },
}

export type WatchListService = typeof storedOnServer

export const watchListService: WatchListService = isHQ
  ? onFirstUse(storedOnServer, async () => (await import('./local/watchLists')).UserSectorLocal)
  : storedOnServer
