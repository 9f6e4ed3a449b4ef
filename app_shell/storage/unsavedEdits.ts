import { storage } from './pageStorage'

/** A named filter or template of a view. */
export type ListEntry = { name: string } & Record<string, unknown>

/** Where a view keeps its list, and the one entry that its user has changed and not saved. */
export interface EditedList {
  unsavedKey: string
  savedKey: string
  list: string
  edited: string
  prompt: string
  /** The entries are tabs: the record names the shown one, and the first is never overwritten. */
  hasTabs?: boolean
}

const bondBoard = (unsavedKey: string, savedKey: string): EditedList => ({
  unsavedKey,
  savedKey,
  list: 'tabData',
  edited: 'searchData',
  prompt: '是否保存当前组合筛选条件？',
  hasTabs: true,
})

/** The lists of views by function code. */
export const editedLists: Partial<Record<string, EditedList>> = {
  10403: {
    unsavedKey: 'dataSaveController',
    savedKey: 'analysisDataController',
    list: 'tlfx',
    edited: 'config',
    prompt: '是否保存当前套利模板内容的修改？',
  },
  10210: bondBoard('dataChangeSaveStorage', 'exchangeBond'),
  10211: bondBoard('cfesBondChangeSave', 'cfesBond'),
}

/** What views show until there is a saved record, by that record's key. The views hand it in. */
export const defaultLists = new Map<string, readonly ListEntry[]>()

/** Puts an edit into the saved list, in place of the entry of its name or at the end. */
export function saveEdit({ savedKey, list, edited, hasTabs }: EditedList, edit: ListEntry) {
  const record = storage.get<Record<string, unknown>>(savedKey)
  const entries = [...((record?.[list] as ListEntry[]) ?? defaultLists.get(savedKey) ?? [])]
  const copy = JSON.parse(JSON.stringify(edit)) as ListEntry

  let index = entries.findIndex(({ name }) => name === edit.name)
  if (index < 0) index = entries.push(copy) - 1
  else if (index > 0 || !hasTabs) entries[index] = { ...entries[index]!, [edited]: copy[edited] }
  void storage.keep(savedKey, { ...record, [list]: entries, ...(hasTabs && { tabIndex: index }) })
}
