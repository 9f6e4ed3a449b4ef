/*
 * Builds the column sets of the spot and swap tables for gold, with the watch list's renderers
 * passed in by the caller. The code column of the spot table draws money_type in the watch colour,
 * although its id, and so its sorting, stays prod_code. Its frozen offsets add up from the widths
 * before them: 40 for the row number plus 80 for the code puts the name at 120.
 */
import type { WatchCells } from './cells'
import { frozen, type GridField, type GridFieldSet, px, rowNumber, sortable, value } from './grid'
import { swapColumns } from './swapColumns'

/**
 * Sets a width of 80 pixels where `value` sets a minimum. The extras are spread last and may hold
 * any part of a field, so a commonStyle among them would replace the whole style and not merge
 * with it.
 */
const quote = (id: string, name: string, extras?: Partial<GridField>): GridField => ({
  id,
  name,
  commonStyle: { textAlign: 'right', width: px(80), flex: 1 },
  ...extras,
})

/** The column sets of the interbank gold tables. */
export const goldTables = ({ renderMoneyType, renderWatchName }: WatchCells) =>
  ({
    GOLDSpot: {
      title: '黄金即期询价',
      fields: [
        rowNumber,
        frozen(
          40,
          'prod_code',
          '代码',
          { textAlign: 'left', width: px(80) },
          { ...sortable, render: renderMoneyType },
        ),
        frozen(
          120,
          'prod_name',
          '名称',
          { textAlign: 'left', width: px(120) },
          { render: renderWatchName },
        ),
        quote('buy_price', '买价'),
        quote('sell_price', '卖价'),
        value('last_px', '成交价', 80, sortable),
        value('px_change_rate', '涨幅%'),
        value('px_change', '涨跌'),
        value('data_timestamp', '成交时间'),
        value('base_price', '基准价'),
        value('open_px', '开盘', 80, sortable),
        quote('high_px', '最高', sortable),
        quote('low_px', '最低', sortable),
        value('business_final_px', '上末笔价'),
        {
          id: 'business_last_closedate',
          name: '上收盘日期',
          commonStyle: { textAlign: 'left', width: px(130), flex: 1 },
        },
      ],
    },
    GOLDForward: {
      title: '黄金掉期',
      fields: [
        rowNumber,
        frozen(40, 'business_term', '期限', { textAlign: 'center', minWidth: px(50) }),
        ...swapColumns(63, {
          swap_last_px: 80,
          forward_last_px: 80,
          swap_data_timestamp: 90,
          forward_data_timestamp: 90,
          start_rest_date: 95,
        }),
      ],
    },
  }) satisfies Record<string, GridFieldSet>
