import { altKeyString } from '@/app_shell/utils/systemKeyStrings'
import type { RightMenuItem } from '@/components/common/menu/rightMenuConfig'
import { isIndex } from '@/dictionaries/identity/securities'
import { SecurityItem, type MenuChoice } from '../../shared/securityMenu'
import { mainIndicators } from '../indicators/indicatorLists'
import type { MenuCommand, MenuContext, MenuSettings } from './types'

/** Makes an item under the id that its menu gives it; nothing where there is nothing to offer. */
export type Entry = (context: MenuContext, id: string) => RightMenuItem | undefined

type Switch = {
  [Name in keyof MenuSettings]: MenuSettings[Name] extends boolean ? Name : never
}[keyof MenuSettings]

/** The number of a submenu's line, its title and the value that it chooses. */
type Option<Value> = readonly [number: number, title: string, value: Value]

const shared =
  (item: MenuChoice['item']): Entry =>
  (context, id) =>
    context.securityItem(item, id)

const command =
  (name: MenuCommand, title: string, operation = title): Entry =>
  (context, id) => ({ id, title, callback: () => context.run(name, operation) })

/** A check box. Switching it off is recorded with "取消" in front. */
const check =
  (name: Switch, title: string, operation = title): Entry =>
  (context, id) => {
    const checked = context.settings[name] === true
    const callback = () => context.choose(name, !checked, checked ? `取消${operation}` : operation)
    return { id, title, checked, callback }
  }

const radio =
  <Name extends keyof MenuSettings>(
    name: Name,
    title: string,
    options: readonly Option<MenuSettings[Name]>[],
  ): Entry =>
  (context, id) => ({
    id,
    title,
    isRadio: true,
    children: options.map(([number, text, value]) => ({
      id: `${id}-${number}`,
      title: text,
      checked: context.settings[name] === value,
      callback: () => context.choose(name, value, text),
    })),
  })

const unrecorded =
  (entry: Entry): Entry =>
  (context, id) =>
    entry({ ...context, choose: (name, value) => context.choose(name, value, '') }, id)

export const watchList = shared(SecurityItem.Watch)
export const addToGroup = shared(SecurityItem.AddToGroup)
export const removeFromGroup = shared(SecurityItem.RemoveFromGroup)
export const relatedPlate = shared(SecurityItem.RelatedPlate)

export const warning: Entry = (context, id) =>
  context.offers.warnings ? command('addWarning', '添加预警', '')(context, id) : undefined

export const gaps = radio('gapAmount', '缺口提示', [
  [1, '不显示缺口', 0],
  ...[1, 2, 3, 4, 5].map((count) => [count + 1, `显示${count}个缺口`, count] as const),
])

const days: Option<number>[] = [
  [1, '日线', 6],
  [2, '周线', 7],
  [3, '月线', 8],
  [4, '年线', 9],
]
export const dayPeriods = radio('period', '分析周期', days)
export const periods = radio('period', '分析周期', [
  ...days,
  [5, '1分', 1],
  [6, '5分', 2],
  [7, '15分', 3],
  [8, '30分', 4],
  [9, '60分', 5],
  [13, '120分', 13],
  [14, '240分', 14],
])

const asTraded = [1, '不复权', 0] as const
const forward = [2, '前复权', 1] as const
const backward = [3, '后复权', 2] as const
export const rights = radio('right', '复权处理', [asTraded, forward, backward])
export const fundRights = radio('right', '复权处理', [forward, asTraded, backward])

export const drawTypes = radio('drawType', '主图线型', [
  [1, '蜡烛线', 3],
  [2, '美国线', 2],
  [3, '收盘线', 1],
  [4, '宝塔线', 5],
])

const mainIndexTypes = radio(
  'mainIndexType',
  '主图指标',
  mainIndicators.map(({ name, indexName, value }, i) => [i + 1, name + indexName, value] as const),
)
const mainIndexShow = check('showsMainIndex', '显示主图指标 Tab', '显示主图指标')
export const mainIndex: Entry = (context, id) => {
  // Charts of funds and rates begin without one: who chooses an indicator wants to see it.
  const choose: MenuContext['choose'] = (name, value, operation) => {
    context.choose(name, value, operation)
    if (context.settings.showsMainIndex === false) context.choose('showsMainIndex', true, '')
  }
  const item = mainIndexTypes({ ...context, choose }, id)!
  item.children!.push({ ...mainIndexShow(context, `${id}-7`)!, extraField: true })
  return item
}

export const windowCounts: Entry = (context, id) => {
  const options = [1, 2, 3, 4, 5, 6].map((n) => [n, `${n}个窗口 ${altKeyString}+${n}`, n] as const)
  return radio('windowCount', '窗口组合', options)(context, id)
}

export const overlays: Entry = (context, id) => ({
  id,
  title: '叠加品种',
  children: [
    command('pickOverlay', '叠加指定品种')(context, `${id}-1`)!,
    command('clearOverlays', '删除所有叠加')(context, `${id}-2`)!,
  ],
})

export const flip = check('isFlipped', '翻转坐标')
export const dataWindow = check('dataWindowYields', '数据窗口自动避让')

const aroundClose = [1, '普通坐标', 0] as const
const filled = [3, '满占坐标', 2] as const
export const tickAxes = unrecorded(radio('splitType', '切换坐标', [aroundClose, filled]))
export const axes = radio('splitType', '切换坐标', [aroundClose, [2, '涨停板坐标', 1], filled])

/** Bonds record a choice together with the title of its submenu. */
const withTitle =
  (entry: Entry): Entry =>
  (context, id) => {
    const choose: MenuContext['choose'] = (name, value, operation) =>
      context.choose(name, value, `${item!.title}-${operation}`)
    const item = entry({ ...context, choose }, id)
    return item
  }
export const bondPeriods = withTitle(dayPeriods)
export const bondDrawTypes = withTitle(drawTypes)

export const measures = unrecorded(
  radio('measure', '切换坐标', [
    [1, '收益率', 1],
    [2, '净价', 2],
  ]),
)

export const average: Entry = (context, id) => {
  const line = isIndex(context.security) ? '领先指标' : '分时均线'
  return check('drawsAverage', `显示${line} TAB`, '显示分时均线')(context, id)
}
export const leadBars = check('showsLead', '显示红绿柱')
export const resetTicks = command('resetTicks', '还原至初始状态')
export const showMinutes = command('showMinutes', '进入分时图 F8', '进入分时图F8')
