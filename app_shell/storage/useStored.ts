import {
  computed,
  ref,
  shallowRef,
  toValue,
  watch,
  type MaybeRefOrGetter,
  type Ref,
  type WritableComputedRef,
} from 'vue'
import { parseRecord } from '@/contract/parseRecord'
import { logFailure } from '../utils/logFailure'
import { zuf } from '../zuf'
import { fit } from './fit'
import { storage } from './pageStorage'
import { openUserStorage } from './userStorage'

/** Stores of texts: a text is kept as it is, everything else as JSON. */
const textStores = {
  user: openUserStorage,
  /** For whoever signs in. */
  application: async () => zuf.api.storage,
}
type TextStore = keyof typeof textStores

export interface StoredOptions<T> {
  /** Whose value it is. That of the page is known at once, the others a moment later. */
  per?: 'page' | TextStore
  /** Keeps a record as a JSON text in the page's storage too, which takes values as they are. */
  isText?: boolean
  /** Work in the page's storage: what the user has made and saved, and a crash must not take. */
  isWork?: boolean
  /** Turns down what has the right form and still cannot be used, such as a tab that is gone. */
  accepts?: (stored: T) => boolean
}

export type Stored<T> = WritableComputedRef<T> & {
  /** False while the default only stands in for what is being read. */
  readonly isRead: Readonly<Ref<boolean>>
}

async function readText(per: TextStore, name: string, isText: boolean): Promise<unknown> {
  const text = await (await textStores[per]())?.get(name)
  if (!text) return undefined
  return isText ? text : JSON.parse(text)
}

async function writeText(per: TextStore, name: string, value: unknown) {
  const text = typeof value === 'string' ? value : (JSON.stringify(value) ?? '')
  await (await textStores[per]())?.set(name, text)
}

const readPage = (name: string, isText: boolean) => {
  const value = storage.get(name)
  return isText && typeof value === 'string' ? parseRecord(value) : value
}

/**
 * A value that survives a restart. It is written when it is replaced, not when it is changed in place. What cannot be
 * read gives the default; without a name nothing is kept.
 *
 *     const tab = useStored('rate.swap.tab', 'deal', { per: 'user' })
 */
export function useStored<T>(
  key: MaybeRefOrGetter<string | undefined>,
  fallback: MaybeRefOrGetter<T>,
  {
    per = 'page',
    isText: isPageText = false,
    isWork = false,
    accepts = () => true,
  }: StoredOptions<T> = {},
): Stored<T> {
  const held = shallowRef<unknown>()
  const isRead = ref(true)
  /** Counts names and choices: what was asked for before the last of them comes too late. */
  let turn = 0

  const warn = (name: string) => (error: unknown) =>
    logFailure(`The stored value "${name}" is out of reach`, error, 'warn')

  function take(value: unknown) {
    turn++
    held.value = value
    isRead.value = true
  }

  async function read(name?: string) {
    take(name && per === 'page' ? readPage(name, isPageText) : undefined)
    if (!name || per === 'page') return
    const own = turn
    isRead.value = false
    const isText = typeof toValue(fallback) === 'string'
    const stored = await readText(per, name, isText).catch(warn(name))
    if (own === turn) take(stored)
  }
  watch(() => toValue(key), read, { immediate: true, flush: 'sync' })

  const value = computed<T>({
    get() {
      const usual = toValue(fallback)
      const stored = fit(held.value, usual)
      return stored === usual || accepts(stored) ? stored : usual
    },
    set(chosen) {
      take(chosen)
      const name = toValue(key)
      if (!name) return
      if (per !== 'page') return void writeText(per, name, chosen).catch(warn(name))
      const kept = isPageText ? JSON.stringify(chosen) : chosen
      if (isWork) void storage.keep(name, kept)
      else storage.set(name, kept)
    },
  })
  return Object.assign(value, { isRead })
}
