import { defineStore } from 'pinia'
import { identityOf } from '@/dictionaries/identity/securities'
import {
  DEFAULT_GROUP,
  individualOperation,
  type IndividualOperation,
  type OptionalGroup,
  type Watched,
} from '../records/watchListGroups'
import { watchListService } from '../records/watchLists'
import { logFailure } from '../utils/logFailure'
import { inTurn } from '../utils/inTurn'
import { putBehind } from '../utils/lists'
import { retries } from '../utils/retries'
import { useRootStore } from './root'

export const DEFAULT_KEY = 'default'

/** Watch lists by their key in this page. The service knows them by `id`. */
export type OptionalGroups = Record<string, OptionalGroup>

interface StockChange {
  items: Watched[]
  groupId?: string
}

/** "custom" and the name; a name that was taken by a list since renamed gets a number. */
function freeKey(groups: OptionalGroups, name: string): string {
  const key = name === DEFAULT_GROUP ? DEFAULT_KEY : `custom${name}`
  let free = key
  for (let i = 2; groups[free]; i++) free = `${key}#${i}`
  return free
}

/** Two changes of one moment must not undo each other, nor a load that began before them. */
const afterOthers = inTurn(<T>(change: () => Promise<T>) => change())

/** The user's watch lists. */
export const useOptionalsStore = defineStore('optionals', {
  state: () => ({
    data: {} as OptionalGroups,
    /** False while the service has not answered: nothing can be changed then. */
    isLoaded: false,
    /** False while the securities of some list could not be looked up. */
    isWhole: false,
  }),

  getters: { optionalData: ({ data }) => data },

  actions: {
    /** Answers whether all lists are there. It never fails; a failed load is tried again by itself. */
    getData: (): Promise<boolean> => afterOthers(load),

    getDataByGroupId(key: string) {
      return afterOthers(async () => {
        const group = this.data[key]
        const loaded = group && (await watchListService.reload(group))
        if (loaded) this.data[key] = loaded
      })
    },

    addStock({ items, groupId = DEFAULT_KEY }: StockChange) {
      return this.changeItems(groupId, 'AddIndividual', (held) => {
        const seen = new Set(held.map(identityOf))
        const added = items.filter(
          (item) => !seen.has(identityOf(item)) && seen.add(identityOf(item)),
        )
        return useRootStore().isAddStockByPush ? [...held, ...added] : [...added.reverse(), ...held]
      })
    },
    removeStock({ items, groupId = DEFAULT_KEY }: StockChange) {
      return this.changeItems(groupId, 'DeleteIndividual', (held) => without(held, items))
    },
    /** Puts securities behind the one at `targetIndex`. */
    moveStock({
      items,
      targetIndex,
      groupId = DEFAULT_KEY,
    }: StockChange & { targetIndex: number }) {
      return this.changeItems(groupId, 'ReorderIndividual', (held) => {
        const byIdentity = new Map(held.map((security) => [identityOf(security), security]))
        const moved = items.map((item) => byIdentity.get(identityOf(item)) ?? item)
        return putBehind(held, moved, targetIndex)
      })
    },
    moveTop(change: StockChange) {
      return this.moveStock({ ...change, targetIndex: -1 })
    },
    moveBottom(change: StockChange) {
      const last = (this.data[change.groupId ?? DEFAULT_KEY]?.items.length ?? 0) - 1
      return this.moveStock({ ...change, targetIndex: last })
    },

    /** Shows the change only once the service has it. */
    changeItems(
      key: string,
      operation: IndividualOperation,
      change: (held: Watched[]) => Watched[],
    ) {
      return afterOthers(async () => {
        // The service may be back since the last try.
        if (!this.isLoaded) await load()
        const group = this.data[key]
        if (!group) throw new Error(`There is no watch list "${key}"`)
        Object.assign(group, await watchListService.save(group, change(group.items)))
        tell(operation, group.name)
      })
    },

    /** Answers the key of the new list, which may begin with one security or several. */
    addGroup({
      groupName,
      code,
      items = code ? [code] : [],
    }: {
      groupName: string
      code?: Watched
      items?: Watched[]
    }) {
      return afterOthers(async () => {
        // A new user's default list is made by the first load, and only while there is no other.
        if (!this.isLoaded) await load()
        if (!this.isLoaded) throw new Error('The watch lists could not be loaded')
        const group = await watchListService.add(groupName, items)
        const key = freeKey(this.data, groupName)
        this.data[key] = group
        tell('AddIndividualGroup', groupName)
        return key
      })
    },
    /** Takes a list out of this page; the service keeps it. */
    removeGroup(key = DEFAULT_KEY) {
      if (key !== DEFAULT_KEY) delete this.data[key]
    },
    renameGroup({ groupId, groupName }: { groupId: string; groupName: string }) {
      return afterOthers(async () => {
        const group = this.data[groupId]
        if (!group || groupId === DEFAULT_KEY) return
        await watchListService.rename(group.id, groupName)
        group.name = groupName
        tell('ReorderIndividualGroup')
      })
    },
    /** The default list stays the first. */
    moveGroup({ items: keys }: { items: string[] }) {
      return afterOthers(async () => {
        if (keys[0] !== DEFAULT_KEY) return
        // A list that was made meanwhile comes last.
        const moved = [...new Set([...keys, ...Object.keys(this.data)])].filter(
          (key) => this.data[key],
        )
        await watchListService.sort(moved.map((key) => this.data[key]!.id))
        this.data = Object.fromEntries(moved.map((key) => [key, this.data[key]!]))
        tell('ReorderIndividualGroup')
      })
    },
    /** A list that the service did not delete stays. */
    deleteGroup({ items: keys }: { items: string[] }) {
      return afterOthers(async () => {
        const failures: unknown[] = []
        for (const key of Object.keys(this.data).filter((each) => keys.includes(each))) {
          const { id, name } = this.data[key]!
          try {
            await watchListService.remove(id)
            delete this.data[key]
            tell('RemoveIndividualGroup', name)
          } catch (error) {
            failures.push(error)
          }
        }
        if (failures.length) throw failures[0]
      })
    },
  },
})

const tell = (operation: IndividualOperation, groupName?: string) =>
  individualOperation(Object.values(useOptionalsStore().data), operation, groupName)

const again = retries()

/** Called only by those whose turn it is. */
async function load(): Promise<boolean> {
  const store = useOptionalsStore()
  try {
    const { groups, isWhole } = await watchListService.load(Object.values(store.data))
    const keys = new Map(Object.entries(store.data).map(([key, { id }]) => [id, key]))
    const data: OptionalGroups = {}
    for (const group of groups)
      data[keys.get(group.id) ?? freeKey({ ...store.data, ...data }, group.name)] = group
    store.data = data
    store.isLoaded = true
    store.isWhole = isWhole
    tell('ReorderIndividualGroup')
  } catch (error) {
    logFailure('The watch lists could not be loaded', error)
    store.isWhole = false
  }
  if (store.isWhole) again.succeeded()
  else again.later(store.getData)
  return store.isWhole
}

function without(held: Watched[], items: Watched[]) {
  const gone = new Set(items.map(identityOf))
  return held.filter((security) => !gone.has(identityOf(security)))
}
