/*
 * Keeps the wizard's latest choices as one JSON text in the user's storage. A hot key or a
 * security is first turned into an item; adding it reads the stored list, drops the same choice
 * from it, puts the new one in front and writes the list back. Reading, clearing and adding all
 * pass through `afterOthers`, since an add both reads and writes.
 */
import { openUserStorage } from '@/app_shell/storage/userStorage'
import { inTurn } from '@/app_shell/utils/inTurn'
import type { FoundSecurity } from '@/components/quotes/search/results'
import type { ShortcutEntry } from '@/contract/services/market'
import { keyOf } from '@/dictionaries/identity/securities'

const STORED_AS = 'keyboard.browseHistory'
/**
 * With 30 items stored, a new one makes 31, and `save` cuts off the oldest.
 */
const LONGEST = 30

/** What is remembered of a security is enough to open it again. */
export type ChosenSecurity = Pick<
  FoundSecurity,
  | 'prod_code'
  | 'finance_mic'
  | 'hq_type_code'
  | 'prod_name'
  | 'display_prod_code'
  | 'gilcode'
  | 'categroyName'
  | 'secucategorytwo'
>

export interface BrowseHistoryItem {
  id: string
  code: string
  name: string
  market: string
  isShortcut: boolean
  keyId?: string
  params?: ChosenSecurity
}

export const shortcutItem = (keyId: string, { desc = '' }: ShortcutEntry): BrowseHistoryItem => ({
  id: `shortcut_${keyId}`,
  code: keyId,
  name: desc,
  market: '功能',
  isShortcut: true,
  keyId,
})

/**
 * An empty `gilcode` also gives way to the next code, and the key is the last resort. Only the
 * named fields are copied, so whatever else a search result carries is not stored.
 */
export function securityItem(security: ChosenSecurity): BrowseHistoryItem {
  const { prod_code, finance_mic, hq_type_code, prod_name } = security
  const { display_prod_code, gilcode, categroyName, secucategorytwo } = security
  const described = { display_prod_code, gilcode, categroyName, secucategorytwo }
  return {
    id: keyOf(security),
    code: gilcode || display_prod_code || keyOf(security),
    name: prod_name ?? '',
    market: categroyName ?? '',
    isShortcut: false,
    params: { prod_code, finance_mic, hq_type_code, prod_name, ...described },
  }
}

/**
 * Two hot keys match by key or by code, two securities by the key made from their `params`. A hot
 * key and a security match only if their ids are equal.
 */
function isSameChoice(a: BrowseHistoryItem, b: BrowseHistoryItem) {
  if (a.id === b.id) return true
  if (a.isShortcut || b.isShortcut)
    return a.isShortcut && b.isShortcut && (a.keyId === b.keyId || a.code === b.code)
  return !!a.params && !!b.params && keyOf(a.params) === keyOf(b.params)
}

/**
 * Drops nulls and items without an id; of equal ids the first stays, which is the newest. A, null,
 * B, A becomes A, B.
 */
function normalise(stored: (BrowseHistoryItem | null)[]) {
  const byId = new Map<string, BrowseHistoryItem>()
  for (const item of stored) if (item?.id && !byId.has(item.id)) byId.set(item.id, item)
  return [...byId.values()].slice(0, LONGEST)
}

async function save(items: BrowseHistoryItem[]) {
  try {
    // Without a storage nothing is written.
    await (await openUserStorage())?.set(STORED_AS, JSON.stringify(items.slice(0, LONGEST)))
  } catch {
    // A history is a convenience: the choice itself has been carried out.
  }
}

async function load(): Promise<BrowseHistoryItem[]> {
  try {
    const text = await (await openUserStorage())?.get(STORED_AS)
    const stored = JSON.parse(text || '[]') as BrowseHistoryItem[]
    if (!Array.isArray(stored)) return []
    const items = normalise(stored)
    // Writes back only when something was dropped.
    if (items.length !== stored.length) await save(items)
    return items
  } catch {
    return []
  }
}

/** The wizard may be closed, and open again, before its last choice is written. */
const afterOthers = inTurn(<T>(step: () => Promise<T>) => step())

/** The user's latest choices in the keyboard wizard, the newest first. None of this fails. */
export const browseHistory = {
  load: () => afterOthers(load),
  clear: () => afterOthers(() => save([])),
  // Calls the plain `load` and `save`: this is already a step in the queue, and would wait for
  // itself with the queued ones.
  add: (item: BrowseHistoryItem) =>
    afterOthers(async () =>
      save([item, ...(await load()).filter((old) => !isSameChoice(old, item))]),
    ),
}
