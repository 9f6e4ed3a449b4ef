import type { RouteEntry } from './configuration'
import { createWindow } from './windows/create'

/** Routes by id; the home route also under "/". */
export const routerMap: Record<string, RouteEntry> = {}

export function route(entry: RouteEntry) {
  routerMap[entry.id] = entry
  if (entry.home) routerMap['/'] = entry
}

/** The sign-in window and the ones that wait hidden: one after the other, so their ids are always the same. */
export async function openStartWindows() {
  for (const id of ['/', 'newWindow', 'imWindow', 'messageNotifyWindow']) {
    const entry = routerMap[id]
    if (!entry) continue
    const window = await createWindow(entry.options, id === '/')
    const query = entry.options?.mutipleTab ? '?mutipleTab=true' : ''
    void window.loadRouter({ ...entry, path: entry.path + query })
  }
}

/** Opens a new window for a route and answers its id. */
export async function navigate(id: string, params: Record<string, string> = {}) {
  const entry = routerMap[id]
  if (!entry) return
  const window = await createWindow(entry.options)
  void window.loadRouter({ ...entry, path: `${entry.path}?${new URLSearchParams(params)}` })
  return window.id
}
