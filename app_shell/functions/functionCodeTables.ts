export * from './f9Entries'
export { functionComponentMap } from './functionComponentMap'

/** The tabs for one security, in their order. */
export const quoteFeatureTabs: readonly { code: string; name: string }[] = [
  { code: '10100', name: '个股行情' },
  { code: '10101', name: '自选股监控' },
  { code: '10105', name: '多股同列' },
  { code: '10106', name: '多周期' },
  { code: '10102', name: '价量分布' },
  { code: '10103', name: '历史成交' },
  { code: '10104', name: '成交明细' },
  { code: '10605', name: '相似K线' },
]

/** Functions whose views are asked before their tabs close. */
export const beforeCloseFunctionCodes: readonly string[] = ['10403', '10210', '10211']

// These open a dialog or a window instead of a tab.
export const settingFunctionCode = '2'
export const plateManagerFunctionCode = '10602'
export const aboutFunctionCode = '10604'
export const excelGuideFunctionCode = '10606'
export const warningFunctionCode = '10108'
export const optionCalculatorFunctionCode = '10407'
export const imFunctionCode = '2003'
export const feedbackFunctionCode = '2011'

/** The favourites menu and its one group. */
export const collectCaption = {
  menu: { menuCnCaption: '收藏', menuEnCaption: 'Collect' },
  group: { menuCnCaption: '我的收藏', menuEnCaption: 'Collection' },
} as const
