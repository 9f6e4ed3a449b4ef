/*
 * Finds the home tab in an answer whose shape is not fixed, by trying several member names for the
 * code, title and id of a tab.
 */
import type { TabMeta } from '@/contract/topics'

type Tab = Partial<TabMeta> & Record<string, unknown>

/**
 * The order of the names is their rank; empty texts and values of other types are passed over.
 */
const firstText = (tab: Tab, ...names: string[]) =>
  names.map((name) => tab[name]).find((value) => typeof value === 'string' && value !== '') as
    string | undefined

const isHome = (tab: Tab) => {
  const code = firstText(tab, 'functionCode', 'code', 'tabCode', 'key') ?? ''
  const title = firstText(tab, 'title', 'name', 'tabName', 'label') ?? ''
  return (
    tab.isHome === true ||
    // The user's own home pages.
    code.startsWith('KWNTPRDA') ||
    /home|index/i.test(code) ||
    /首页|home|index/i.test(title)
  )
}

/** The id of the home tab in whatever list a main window answers. */
export function findHomeTab(answer: unknown): string | undefined {
  const record = (answer ?? {}) as { tabs?: unknown }
  // Takes a bare list, a list under "tabs", or a record whose values are the tabs. Null becomes an
  // empty record and so finds nothing.
  const tabs = Array.isArray(answer)
    ? answer
    : Array.isArray(record.tabs)
      ? record.tabs
      : Object.values(record)
  const home = (tabs as Tab[]).find(isHome)
  return home && firstText(home, 'id', 'tabId', 'key', '_id')
}
