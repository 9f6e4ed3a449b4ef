/*
 * Carries out requests about windows against the shell and keeps a record of which window holds
 * which page group. Adding a group writes to the record; closing a group, or its window, takes out
 * all groups of that window. Where a window is required its absence is an error, while looking one
 * up or minimising it just gives undefined.
 */
import type { RuntimePlatform } from '@/contract/services/platform'
import { known } from '../bridge/members'
import { desktop } from '../desktop'
import { relaunch } from '../process'
import { handleOf } from './handle'
import { findWindow } from './state'

const [getPageGroupMap, setPageGroupMap] = known<Record<string, { id: number }>>({})

/** One level is a fifth more or less. */
const ZOOM_STEP = 1.2

/** The window that must exist for the call to make sense. */
async function requireWindow(id: number) {
  const window = await findWindow(id)
  if (!window) throw new Error(`There is no window ${id}`)
  return window
}

/**
 * The key of an entry is the page group's id, the `id` inside it is the window's. Several groups
 * can share one window and are then forgotten together.
 */
function forgetGroupsOf(windowId: number) {
  const others = Object.entries(getPageGroupMap()).filter(([, { id }]) => id !== windowId)
  setPageGroupMap(Object.fromEntries(others))
}

/** The members of `platform` that need the shell. */
export const windowCalls = {
  relaunch: async () => relaunch(),
  getPageGroupMap,
  async setZoomLevel(level) {
    if (typeof level !== 'number') return
    const shell = await desktop()
    // Level 0 gives the factor 1, level 2 gives 1.44 and level -1 about 0.83.
    await Promise.all(shell.windows().map((window) => window.setZoomFactor(ZOOM_STEP ** level)))
  },
  async addPageGroup({ id, windowId }) {
    const window = await requireWindow(windowId)
    setPageGroupMap({ ...getPageGroupMap(), [id]: { id: windowId } })
    // Two groups in one window register this twice; the second run finds nothing left to take out.
    window.on('closed', () => forgetGroupsOf(windowId))
  },
  async closePage({ id }) {
    const group = getPageGroupMap()[id]
    if (!group) throw new Error(`There is no page group "${id}"`)
    // The entry goes before the window is looked up, so a stale one disappears even if that lookup
    // throws.
    forgetGroupsOf(group.id)
    ;(await requireWindow(group.id)).close()
  },
  async showDialog({ type = 'save', options = {} }) {
    const shell = await desktop()
    if (type === 'save') {
      const filePath = await shell.showSaveDialog(options)
      return { canceled: filePath === undefined, filePath }
    }
    if (type === 'open') {
      const filePaths = await shell.showOpenDialog(options)
      return { canceled: filePaths.length === 0, filePaths }
    }
  },

  async getWindowById(id) {
    const window = await findWindow(id)
    return window && handleOf(window)
  },
  async maxWindow(id) {
    const window = await requireWindow(id)
    if (window.isMaximized()) await window.unmaximize()
    else window.maximize()
  },
  minWindow: async (id) => (await findWindow(id))?.minimize(),
} satisfies Partial<RuntimePlatform>
