/*
 * Builds the table of hot keys in three layers: the fixed rankings, the plate details that some of
 * them need, and the user's menu functions. The table is a plain object from key to entry, and
 * addPlates and addMenus change it in place. Call them on a table from fixedShortcuts; addMenus
 * has to see the fixed keys to keep the server's off them.
 */
import type { FunctionData, MenuNode } from '@/contract/account'
import type { PlateInfo, ShortcutEntry, Shortcuts } from '@/contract/services/market'
import { bondPlateList, fundPlateList, stockPlateList } from '@/dictionaries/codes/rankingPlates'

const rateRanking = (desc: string, name: string): ShortcutEntry => ({
  desc: `${desc}涨幅排名`,
  callbackName: 'openRateRankBoard',
  name,
})

/**
 * An index past the end of the list leaves the name undefined.
 */
const ranking = (
  desc: string,
  callbackName: ShortcutEntry['callbackName'],
  plates: readonly { name: string }[],
  index: number,
): ShortcutEntry => ({ desc: `${desc}综合排名`, callbackName, name: plates[index]?.name })

/**
 * Makes new entries at each call, since addPlates writes into them.
 */
export const fixedShortcuts = (): Shortcuts => ({
  60: rateRanking('沪深A股', '全部A股'),
  61: rateRanking('上海A股', '上证A股'),
  62: rateRanking('上海B股', '上证B股'),
  63: rateRanking('深圳A股', '深证A股'),
  64: rateRanking('深圳B股', '深证B股'),
  67: rateRanking('上证基金', '上证基金'),
  68: rateRanking('深证基金', '深证基金'),
  80: ranking('沪深A股', 'createRankingTab', stockPlateList, 0),
  81: ranking('上海A股', 'createRankingTab', stockPlateList, 3),
  82: ranking('上海B股', 'createRankingTab', stockPlateList, 4),
  83: ranking('深圳A股', 'createRankingTab', stockPlateList, 5),
  84: ranking('深圳B股', 'createRankingTab', stockPlateList, 6),
  85: ranking('上海债券', 'createBondRankingTab', bondPlateList, 0),
  86: ranking('深圳债券', 'createBondRankingTab', bondPlateList, 1),
  87: ranking('上海基金', 'createFundRankingTab', fundPlateList, 0),
  88: ranking('深圳基金', 'createFundRankingTab', fundPlateList, 1),
  603: rateRanking('创业板', '创业板'),
  688: rateRanking('科创板', '科创板'),
  803: ranking('创业板', 'createRankingTab', stockPlateList, 1),
  888: ranking('科创板', 'createRankingTab', stockPlateList, 2),
})

/** A rate ranking lists its plate as the plate look-up describes it. */
export function addPlates(shortcuts: Shortcuts, plates: readonly PlateInfo[]) {
  for (const plate of plates) {
    // Number keys are walked in ascending order, so of several entries with the same name only the
    // lowest key gets the plate.
    const entry = Object.values(shortcuts).find(({ name }) => name === plate.prod_name)
    if (!entry) continue
    const { category, sectornum: id, parentsectornum: parentId, isAbleSort, blockcode } = plate
    Object.assign(entry, { category, id, parentId, isAbleSort, blockcode })
    // Unlike the fields above, market codes that are absent do not overwrite those already there.
    if (plate.marketCodes) entry.marketCodes = plate.marketCodes
  }
}

/**
 * A menu or group without children adds nothing.
 */
const menusAtThirdLevel = (menus: readonly MenuNode[]) =>
  menus.flatMap(({ menus: groups = [] }) => groups).flatMap(({ menus: items = [] }) => items)

export const menuShortcut = (desc: string, target: FunctionData): ShortcutEntry => ({
  desc,
  callbackName: 'openShortcutWindow',
  id: target.functionCmd,
  paramsObj: target,
  menuId: target.functionCode,
})

/** Adds the user's menu functions: a key that the user chose wins over the server's. */
export function addMenus(
  shortcuts: Shortcuts,
  menus: readonly MenuNode[],
  functions: readonly FunctionData[],
  stored: Shortcuts,
) {
  // From function code to key, so each function ends up with one key at most.
  const keys = new Map<string, string>()
  for (const { functionHotKey, functionCode } of functions) {
    // A server key such as 60 is dropped when a fixed or stored entry holds it.
    const isFree = functionHotKey && !stored[functionHotKey] && !shortcuts[functionHotKey]
    if (isFree) keys.set(functionCode, functionHotKey)
  }
  // Runs after the server's keys in order to replace them: a function with 78 from the server and
  // 77 stored gets 77. Fixed keys are not checked, so a stored one can take their place.
  for (const [key, { menuId }] of Object.entries(stored)) if (menuId) keys.set(menuId, key)

  for (const { menuCnCaption, function: target } of menusAtThirdLevel(menus)) {
    const key = target && keys.get(target.functionCode)
    if (!key) continue
    // A menuId already under this key is kept; the fixed entries have none.
    const menuId = shortcuts[key]?.menuId ?? target.functionCode
    shortcuts[key] = { ...menuShortcut(menuCnCaption, target), menuId }
  }
}
