/*
 * Describes repo rates as plain data: the block, the columns of a live table, a matrix of terms by
 * market, and the lines of a chart. The two group numbers tie these together, since columns,
 * matrix cells and lines all pick their quotes by them.
 */
import type { SeriesLine } from '@/components/quotes/charts/series/types'
import { indexColumn, type LiveColumn } from '@/components/quotes/live_table/columns'
import type { MatrixColumn, MatrixRow } from '@/components/quotes/live_table/matrix'
import type { ListedSecurity } from '@/components/quotes/shared/listedSecurity'

export const BLOCK = 'REPO.R.XBMM'

/** The groups of a repo's quote. */
const [DEALS, MEANS] = [1, 2]
/**
 * Both the id of the previous close's own column and the base of the rates beside it.
 */
const base = 'business_final_px'

/**
 * The weighted rate reads `last_px` like the latest one, but from the other group; its own id
 * keeps the two columns apart.
 */
export const columns: LiveColumn<ListedSecurity>[] = [
  { ...indexColumn, isFrozen: true },
  { id: 'prod_code', name: '代码', width: 64, align: 'left', isFrozen: true },
  { id: 'prod_name', name: '名称', width: 130, align: 'left' },
  { id: 'last_px', name: '最新利率', group: DEALS, base, sort: true },
  { id: 'mean', name: '加权利率', group: MEANS, field: 'last_px', base },
  { id: 'high_px', name: '最高', group: DEALS, base },
  { id: 'low_px', name: '最低', group: DEALS, base },
  { id: base, name: '前收盘', group: DEALS },
  { id: 'data_timestamp', name: '时间', format: 'second' },
]

export const matrixColumns: MatrixColumn[] = ['全市场', '存款类机构'].map((name) => ({
  name,
  group: [DEALS, MEANS],
  width: 120,
}))

export const matrixRows: MatrixRow[] = [
  { title: '隔夜', days: '001' },
  { title: '7天', days: '007' },
  { title: '14天', days: '014' },
].map(({ title, days }) => ({
  title,
  securities: ['R', 'DR'].map((kind) => {
    // Gives R001 and DR001 for the first row, in the order of the matrix columns.
    return { prod_code: kind + days, finance_mic: 'MMCFES', hq_type_code: '' }
  }),
}))

export const lines: SeriesLine[] = [
  { id: 'close_px', name: '最新利率', businessType: DEALS },
  { id: 'mean_price', name: '加权利率', businessType: MEANS },
]
