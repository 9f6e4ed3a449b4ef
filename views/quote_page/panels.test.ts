/*
 * Checks which tabs and panels a security gets, going by its market code alone unless a test adds
 * more. Names are joined by spaces and compared as one text, so a changed order fails as surely as
 * a missing tab, and an empty text means that there are no tabs.
 */
import { expect, test } from 'vitest'
import { bottomTabsOf } from './bottomTabs'
import { sideColumnOf } from './sideColumn'
import { type Subject, subjectOf } from './subject'

const subject = (marketCode: string, more: Partial<Subject> = {}) => {
  // Only the first part is the market; the rest is joined again as the type. XSHG.ESA.M gives XSHG
  // and ESA.M, and OF gives an empty type.
  const [finance_mic = '', ...type] = marketCode.split('.')
  const security = { prod_code: '1', finance_mic, hq_type_code: type.join('.'), prod_name: '某某' }
  // Spread last, so that a test can override what subjectOf has worked out.
  return { ...subjectOf(security), ...more }
}
const names = (tabs: readonly { name: string }[]) => tabs.map(({ name }) => name).join(' ')

test.each([
  ['XSHG.ESA.M', '盘口 资金 基本面', '新闻 公告 研报 关联报价 关联基金 关联商品'],
  ['XHKG-M.ES', '盘口 资金 基本面', '关联基金 关联商品'],
  ['XNAS.ES', '盘口', ''],
  ['XSHG.MRI', '盘口 指数', '板块热点 成分股 关联基金'],
  ['XHKG-I.MRI', '盘口', '成分股 关联基金'],
  ['GL-AMER.AMER', '盘口', ''],
  ['XSGE.FC.GOLD', '盘口', '关联股票'],
  ['XSHG.EM.ETF', '盘口 基本面', ''],
  ['NEEQ.LXJJ', '盘口 基本面', '关联基金 关联商品'],
  ['NEEQ.NEW', '盘口 基本面', ''],
  ['FXCFES.FSRH', '', ''],
])('%s has %s beside its charts, and %s below', (marketCode, beside, below) => {
  expect(names(sideColumnOf(subject(marketCode)).tabs)).toBe(beside)
  expect(names(bottomTabsOf(subject(marketCode)))).toBe(below)
})

test.each([
  ['XSHG.MRI', 'quote-index-entrust quote-snapshot'],
  ['GL-TOPIX.TOPIX', 'quote-index-entrust quote-snapshot'],
  ['XBHS.HY', 'quote-snapshot'],
  ['XUDQ-I.MRI', 'quote-snapshot'],
  ['FXCFES.FSRH', 'quote-foreign-exchange'],
  ['AUCFES.GFRX', 'quote-foreign-exchange'],
  ['MMCFES.CBSA', 'quote-interbank-avg'],
  ['MMCFES.SOC', 'quote-interbank-avg'],
  ['XCEC.FC.GC', 'quote-right-futures'],
  ['OF', 'fund-net-value-right'],
])('%s shows %s', (marketCode, panels) => {
  expect(sideColumnOf(subject(marketCode)).panels.join(' ')).toBe(panels)
})

test('the chips of a share need its bars, the fundamentals of a bond its mark', () => {
  expect(names(sideColumnOf(subject('XSHG.ESA.M', { showsBars: true })).tabs)).toContain('筹码')
  const bond = subject('XSHG.D.CCF', { isConvertible: true })
  expect(names(sideColumnOf(bond).tabs)).toBe('盘口 基本面')
})
