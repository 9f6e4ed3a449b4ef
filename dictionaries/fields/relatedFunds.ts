import { frozen, type GridField, label, px } from './grid'

/** The related-fund panel picks its columns from these by their ids. */
export const quoteRelateFundFields: readonly GridField[] = [
  frozen(0, 'index', '', { textAlign: 'center', width: px(60) }),
  frozen(60, 'secucode', '代码', { textAlign: 'left', width: px(80) }),
  frozen(140, 'secuabbr', '名称', { textAlign: 'left', width: px(120) }),
  label('px_change_rate', '涨幅%', 60),
  label('last_px', '现价', 60),
  label('unitnv', '净值', 60),
  label('business_balance', '金额', 70),
  label('premium_rate', '溢价率%', 70),
  label('nvdailygrowthrate', '涨幅%', 50),
  label('rrinsinglemonth', '20日涨幅%', 80),
  label('netassetsvalue', '基金规模(亿)', 90),
  label('abnormalreturn', '近一年超额收益%', 120),
  label('ratioinnv', '投资占比%', 80),
  label('styleperfcc', '业绩相似度%', 100),
]
