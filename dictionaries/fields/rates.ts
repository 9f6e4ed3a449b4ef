/*
 * Column sets for three rate tables, each a title with its fields in display order. Most fields
 * come straight from the grid helpers; the interest table shapes its own columns here.
 */
import { frozen, type GridField, type GridFieldSet, label, px, value } from './grid'

/**
 * Columns built here share the row evenly between 80 and 180. The field without an id that ends
 * the interest table has no such limit, so it takes the width left over once they reach 180.
 */
const rate = (id: string, name: string, textAlign: 'left' | 'right'): GridField => ({
  id,
  name,
  commonStyle: { textAlign, minWidth: px(80), maxWidth: px(180), flex: 1 },
})

/** Exchange rates and interest rates as published under the data dissemination standard. */
export const sddsField = {
  SDDSExchange: {
    title: 'SDDS汇率',
    fields: [
      label('money_type', '货币对', 180),
      value('last_px_spot', '即期'),
      value('last_px_3M', '远期3M'),
      value('last_px_6M', '远期6M'),
      value('market_date', '日期', 120),
    ],
  },
  SDDSInterest: {
    title: 'SDDS利率',
    fields: [
      rate('data_name', '基准利率', 'left'),
      rate('last_px', '利率%', 'right'),
      rate('market_date', '日期', 'right'),
      { commonStyle: { flex: 1 } },
    ],
  },
} satisfies Record<string, GridFieldSet>

export const yieldCurve: Readonly<Record<'yieldCurve', GridFieldSet>> = {
  yieldCurve: {
    title: '实时收益率曲线',
    fields: [
      frozen(0, 'business_term', '期限', { textAlign: 'left', minWidth: px(100) }),
      value('buy_yield', '买入收益率', 100),
      value('sell_yield', '卖出收益率', 100),
      value('mean_yield', '均值收益率', 100),
      value('data_timestamp', '时间'),
      value('market_date', '日期', 100),
    ],
  },
}
