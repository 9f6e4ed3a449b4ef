import { recordsOf } from '@/app_shell/records/recordsOf'
import { hasNewMenuIds } from '@/app_shell/utils/lists'
import { percentDecoded } from '@/app_shell/utils/percentDecoded'
import type { Authorities, MenuNode } from '@/contract/account'
import { filterMenusByThirdLevelIds, getNew1LeafIds } from './menuTree'

/** What the user has chosen in the editor of the scene menus. */
interface SceneMenuSetting {
  showSceneMenu?: unknown
  sceneMenuIds?: unknown
}

const settings = recordsOf({ pid: '271001', isPlain: true, isNameless: true })
const seenMenus = recordsOf({ pid: '271000', isPlain: true })

/** Older records are percent-encoded. */
export function parseEncodedJSON<T>(text: string | undefined, fallback: T): T {
  if (!text) return fallback
  try {
    return JSON.parse(percentDecoded(text)) as T
  } catch {
    console.warn('parseEncodedJSON failed', text)
    return fallback
  }
}

/** The menus of the user's own choice, with the tools behind them; nothing for whoever wants all menus. */
export async function readSceneMenus(authorities: Authorities): Promise<MenuNode[] | undefined> {
  const { menus, sceneMenus } = authorities
  if (!sceneMenus?.length) return undefined
  const [record] = await settings.load()
  const setting = parseEncodedJSON<SceneMenuSetting>(record?.value, {})
  if (!setting.showSceneMenu) return undefined
  const ids = Array.isArray(setting.sceneMenuIds) ? setting.sceneMenuIds : []
  const tools = menus.filter(({ menuEnCaption }) => menuEnCaption === 'Tool')
  return [...filterMenusByThirdLevelIds(ids, sceneMenus), ...tools.slice(0, 1)]
}

/** Notes the new scene menus that the user has been told of; answers whether some were unknown until now. */
export async function noteNewSceneMenus({ sceneMenus = [] }: Authorities, userId: string) {
  const ids = getNew1LeafIds(sceneMenus)
  const value = ids.join(',')
  const [seen] = await seenMenus.load()
  if (value !== (seen?.value ?? ''))
    void seenMenus.begin(async ({ records: [record], add, update }) => {
      const fields = { value, name: `自定义置顶菜单历史-${userId}` }
      await (record ? update(record.id, () => fields) : add(fields))
    })
  return hasNewMenuIds(ids, seen?.value)
}
