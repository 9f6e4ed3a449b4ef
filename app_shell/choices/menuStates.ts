import { storage } from '../storage/pageStorage'
import { deepClone } from '../utils/objects'

/** An entry of a context menu, with whatever else its component keeps in it. */
interface MenuItem {
  id: string | number
  checked?: boolean
  isRadio?: boolean
  children?: MenuItem[]
  callback?: unknown
  [field: string]: unknown
}

interface MenuConfig {
  /** The key of the saved states. */
  name?: string
  menus: MenuItem[][]
}

type Answer = MenuItem | MenuItem[] | null

const SAVE_DELAY = 300

const timers = new Map<string, ReturnType<typeof setTimeout>>()

const idOf = (item: MenuItem) => String(item.id)
/** What a user can choose: items without children, and the children of the others. */
const choicesOf = ({ menus }: MenuConfig) => menus.flat().flatMap((item) => item.children ?? item)

export const getCallbackById = (config: MenuConfig, id: string) =>
  choicesOf(config).find((item) => idOf(item) === id)?.callback

/** What was chosen last time of the items asked for; nothing before anything was saved. */
export function rightMenusInit(config: MenuConfig, ids: readonly string[]): Answer[] {
  const saved = config.name && storage.get<MenuConfig>(config.name)
  if (!saved) return []
  const copy = deepClone(saved)
  for (const item of choicesOf(copy)) item.callback = getCallbackById(config, idOf(item))
  return ids.flatMap((id) =>
    copy.menus
      .flat()
      .filter((item) => idOf(item) === id)
      .map(chosen),
  )
}

function chosen(item: MenuItem): Answer {
  if (!item.children) return item
  const checked = item.children.filter((child) => child.checked)
  return (item.isRadio ? checked[0] : checked.length ? checked : null) ?? null
}

/** Changes one member of an item and, where that chooses among its children, their states. */
export function rightMenusUpdate(
  config: MenuConfig,
  id: string,
  field: string,
  value: unknown,
  save = true,
) {
  if (!config.name) return
  const [parentId] = id.split('-', 1)
  for (const item of config.menus.flat()) {
    if (id.includes('-')) {
      const child = idOf(item) === parentId && item.children?.find((each) => idOf(each) === id)
      if (child) child[field] = value
    } else if (idOf(item) === id) update(item, field, value)
  }
  if (save) saveSoon(config, config.name)
}

function update(item: MenuItem, field: string, value: unknown) {
  item[field] = value
  if (item.checked !== undefined || field === 'show') return
  for (const child of item.children ?? []) {
    if (item.isRadio) {
      if (child[field] !== undefined) child.checked = child[field] === value
    } else if (Array.isArray(value) && value.length) child.checked = value.includes(child[field])
  }
}

/** A burst of changes is written once; every menu has a timer of its own. */
function saveSoon(config: MenuConfig, name: string) {
  clearTimeout(timers.get(name))
  timers.set(
    name,
    setTimeout(() => storage.set(name, config), SAVE_DELAY),
  )
}
