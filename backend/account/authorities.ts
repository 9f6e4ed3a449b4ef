import type { Authorities, FunctionData, MenuNode } from '@/contract/account'
import { dataRights, homeEditors, menuBars, webHome, type MenuRow } from './functions'
import type { User } from './users'

const codeOf = (row: MenuRow) => row.code ?? `HQ${row.command.padStart(8, '0')}`

const functionOf = (row: MenuRow, id: number): FunctionData => ({
  id,
  functionCode: codeOf(row),
  functionCmd: row.command,
  functionName: row.caption,
  functionDesc: row.caption,
  functionParam: row.parameter ?? '',
  functionHotKey: row.hotKey,
  defaultRight: 1,
})

function node(id: number, caption: string, english: string, image: string, menus: MenuNode[]) {
  const captions = { menuCnCaption: caption, menuEnCaption: english }
  return { id, ...captions, menuCode: `M${id}`, menuImage: image, menuBigImage: '', menus }
}

/** Recommended on the home page: the entries that most users open first. */
const recommended = ['10200', '10101', '10300', '10303', '10307', '10202', '10108', '10404']

/** Marked in the menus, and offered once more at the end of the menu row. */
const muchSearched = ['10202', '10401', '10404', '10406', '10407', '10408']
/** Marked as new in the menus and among the scene menus. */
const lately = ['10218', '10408', '10703']

/** Much searched menus are functions of their own, which the terminal knows by their codes. */
const searchedRows = menuBars
  .flatMap(({ groups }) => groups.flatMap(({ entries }) => entries))
  .filter(({ command }) => muchSearched.includes(command))
  .map((row) => ({ ...row, code: `RSGN${row.command}`, hotKey: '' }))

/** Ids tell the level: bars in thousands, groups in hundreds, entries in ones. */
function buildMenus(functions: FunctionData[]): MenuNode[] {
  return menuBars.map((bar, barIndex) => {
    const barId = (barIndex + 1) * 10_000
    const groups = bar.groups.map((group, groupIndex) => {
      const groupId = barId + (groupIndex + 1) * 100
      const entries = group.entries.map((row, index): MenuNode => {
        const id = groupId + index + 1
        const order = recommended.indexOf(row.command)
        const entry = functionOf(row, id)
        functions.push(entry)
        return {
          ...node(id, row.caption, row.english, bar.image, []),
          functionId: id,
          function: entry,
          recommend: order < 0 ? 0 : 1,
          recommendOrder: order + 1,
          recommendStyle: 1,
          ...(muchSearched.includes(row.command) && { hotTag: 1 }),
          ...(lately.includes(row.command) && { newTag: 1, newScene: 1 }),
        }
      })
      return node(groupId, group.caption, group.english, '', entries)
    })
    return node(barId, bar.caption, bar.english, bar.image, groups)
  })
}

export function authoritiesOf(user: User): Authorities {
  const functionDatas: FunctionData[] = []
  const menus = buildMenus(functionDatas)
  const others = [
    ...(user.hasWebHome ? [webHome, ...homeEditors] : []),
    ...(user.hasValuations ? dataRights : []),
    ...(user.hasWebHome ? searchedRows : []),
  ]
  others.forEach((row, index) => functionDatas.push(functionOf(row, 90_001 + index)))
  return {
    menus,
    functionDatas,
    sceneMenus: user.hasWebHome ? menus : [],
    // Empty means that every content may be seen; one code locks all the others.
    functionCodes4ContentRights: user.hasDataRights ? [] : ['HQ00010200'],
  }
}
