import { defineStore } from 'pinia'
import { identityOf } from '@/dictionaries/identity/securities'
import { optionalEventToHomePage } from '../embedded/pages'
import {
  DEFAULT_GROUP,
  type IndividualOperation,
  type OptionalGroup,
  updateOptional,
  type Watched,
} from '../records/watchListGroups'
import { type ListChange, watchListService } from '../records/watchLists'
import { logFailure } from '../utils/logFailure'
import { putBehind } from '../utils/lists'
import { retries } from '../utils/retries'
import { untilAllEnd } from '../utils/untilAllEnd'
import { useRootStore } from './root'

export const DEFAULT_KEY = 'default'

/** Watch lists by their key in this page. The service knows them by `id`. */
export type OptionalGroups = Record<string, OptionalGroup>

interface StockChange {
  items: Watched[]
  groupId?: string
}

/** "custom" and the name; a name that was taken by a list since renamed gets a number. */
function freeKey(taken: ReadonlySet<string>, name: string): string {
  const key = name === DEFAULT_GROUP ? DEFAULT_KEY : `custom${name}`
  let free = key
  for (let i = 2; taken.has(free); i++) free = `${key}#${i}`
  return free
}

/** The user's watch lists. */
export const useOptionalsStore = defineStore('optionals', {
  state: () => ({
    data: {} as OptionalGroups,
    /** False while the service has not answered. */
    isLoaded: false,
    /** False while the securities of some list could not be looked up. */
    isWhole: false,
  }),

  getters: { optionalData: ({ data }) => data },

  actions: {
    /** Answers whether all lists are there. It never fails; a failed load is tried again by itself. */
    async getData(): Promise<boolean> {
      try {
        await watchListService.load(show)
        optionalEventToHomePage('ReorderIndividualGroup')
      } catch (error) {
        logFailure('The watch lists could not be loaded', error)
        this.isWhole = false
        again.later(this.getData)
      }
      return this.isWhole
    },

    /** Answers one of them, as it is stored now. */
    async getDataByGroupId(key: string) {
      await this.getData()
      return this.data[key]
    },

    addStock({ items, groupId = DEFAULT_KEY }: StockChange) {
      const add: ListChange = (held, given) => {
        const seen = new Set(held.map(identityOf))
        const added = given.filter(
          (item) => !seen.has(identityOf(item)) && seen.add(identityOf(item)),
        )
        return useRootStore().isAddStockByPush ? [...held, ...added] : [...added.reverse(), ...held]
      }
      return this.changeItems(groupId, 'AddIndividual', add, items)
    },
    removeStock({ items, groupId = DEFAULT_KEY }: StockChange) {
      const gone = identitiesOf(items)
      return this.changeItems(groupId, 'DeleteIndividual', (held) =>
        held.filter((security) => !gone.has(identityOf(security))),
      )
    },
    /** Puts securities behind the one that is shown at `targetIndex`; `Infinity` is the end of what is stored. */
    moveStock({
      items,
      targetIndex,
      groupId = DEFAULT_KEY,
    }: StockChange & { targetIndex: number }) {
      const above = identitiesOf(this.data[groupId]?.items.slice(0, targetIndex + 1) ?? [])
      const isAbove = (security: Watched) =>
        targetIndex === Infinity || above.has(identityOf(security))
      return this.changeItems(groupId, 'ReorderIndividual', (held) => {
        const byIdentity = new Map(held.map((security) => [identityOf(security), security]))
        const moved = items.flatMap((item) => byIdentity.get(identityOf(item)) ?? [])
        return putBehind(held, moved, held.findLastIndex(isAbove))
      })
    },
    moveTop(change: StockChange) {
      return this.moveStock({ ...change, targetIndex: -1 })
    },
    moveBottom(change: StockChange) {
      return this.moveStock({ ...change, targetIndex: Infinity })
    },

    /** Shows the change only once the service has it. */
    async changeItems(
      key: string,
      operation: IndividualOperation,
      change: ListChange,
      added?: Watched[],
    ) {
      const { id, name } = await this.find(key)
      await watchListService.save(id, change, added)
      optionalEventToHomePage(operation, name)
    },

    async find(key: string) {
      // The service may be back since the last try.
      if (!this.isLoaded) await this.getData()
      const group = this.data[key]
      if (!group) throw new Error(`There is no watch list "${key}"`)
      return group
    },

    /** Answers the key of the new list, which may begin with one security or several. */
    async addGroup({
      groupName,
      code,
      items = code ? [code] : [],
    }: {
      groupName: string
      code?: Watched
      items?: Watched[]
    }) {
      const added = await watchListService.add(groupName, items)
      optionalEventToHomePage('AddIndividualGroup', groupName)
      return Object.entries(this.data).find(([, { id }]) => id === added)?.[0] ?? DEFAULT_KEY
    },
    /** Takes a list out of this page; the service keeps it. */
    removeGroup(key = DEFAULT_KEY) {
      if (key !== DEFAULT_KEY) delete this.data[key]
    },
    async renameGroup({ groupId, groupName }: { groupId: string; groupName: string }) {
      const group = this.data[groupId]
      if (!group || groupId === DEFAULT_KEY) return
      await watchListService.rename(group.id, groupName)
      optionalEventToHomePage('ReorderIndividualGroup')
    },
    /** The default list stays the first. */
    async moveGroup({ items: keys }: { items: string[] }) {
      if (keys[0] !== DEFAULT_KEY) return
      await watchListService.sort(keys.flatMap((key) => this.data[key]?.id ?? []))
      optionalEventToHomePage('ReorderIndividualGroup')
    },
    /** A list that the service did not delete stays. */
    async deleteGroup({ items: keys }: { items: string[] }) {
      const wanted = Object.entries(this.data).filter(([key]) => keys.includes(key))
      await untilAllEnd(
        wanted.map(async ([, { id, name }]) => {
          await watchListService.remove(id)
          optionalEventToHomePage('RemoveIndividualGroup', name)
        }),
      )
    },
  },
})

const again = retries()

const identitiesOf = (items: readonly Watched[]) => new Set(items.map(identityOf))

/** A list keeps its key, whatever it is called later. */
function show(groups: OptionalGroup[]) {
  const store = useOptionalsStore()
  const known = new Map(Object.entries(store.data).map(([key, { id }]) => [id, key]))
  const taken = new Set(groups.flatMap(({ id }) => known.get(id) ?? []))
  const keyed = groups.map((group) => {
    const key = known.get(group.id) ?? freeKey(taken, group.name)
    taken.add(key)
    return [key, group] as const
  })
  store.data = Object.fromEntries(keyed)
  store.isLoaded = true
  store.isWhole = !groups.some(({ isPartial }) => isPartial)
  if (store.isWhole) again.succeeded()
  else again.later(store.getData)
  updateOptional(groups)
}
