/*
 * Ties the numbers of signal types to captions, groups and a colour, and picks the ticked entries
 * out of a catalogue. One table of groups feeds the tree of a mode, and the tree gives the full
 * list of ticks, so a type added to that table reaches both. Ticks mix ids of groups with ids of
 * types; a group's id becomes NaN as a number and so matches no type.
 */
import type { TreeNode } from '@/components/common/trees/treeNodes'
import type { SignalCatalogueEntry } from '@/contract/signals'

export const shortLineModes = {
  stream: { name: '个股', markets: ['XSHG', 'XSHE'] },
  plate: { name: '板块', markets: ['XBHS'] },
} as const

export type Mode = keyof typeof shortLineModes

export const shortLineLayouts = { tiled: '平铺', cell: '宫格' } as const

export type Layout = keyof typeof shortLineLayouts

// prettier-ignore
const captions: Record<number, string> = {
  0: '有大买盘', 1: '有大卖盘', 2: '步入低谷', 3: '高位冲涨', 4: '低位冲跌', 5: '封涨停板', 6: '封跌停板',
  7: '打开涨停', 8: '打开跌停', 9: '火箭发射', 10: '低位反弹', 11: '冲高回落', 12: '大笔买入', 13: '大笔卖出',
  14: '拉升指数', 15: '打压指数', 18: '区间放量[涨]', 19: '区间放量[跌]', 24: '涨停试盘', 25: '跌停试盘',
  26: '大买单试盘', 27: '大卖单试盘', 28: '涨停撤单', 29: '急速上涨', 30: '急速下跌', 31: '大幅高开',
  32: '大幅低开', 33: '买一剩余大', 34: '卖一剩余大', 35: '竞价抢筹', 36: '竞价砸盘',
}

/**
 * A type that is missing here gets the colour of a fall in `cellsOf`.
 */
export const risingTypes = new Set([0, 3, 5, 8, 9, 10, 12, 14, 18, 24, 26, 29, 31, 33, 35])

/**
 * Each number needs a caption above, since `treeOf` asserts that there is one.
 */
const shortLineSignalGroups: Record<Mode, [id: string, name: string, types: number[]][]> = {
  stream: [
    ['capital', '资金异动', [0, 1, 12, 13, 18, 19]],
    ['trend', '走势异动', [2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 14, 15]],
    ['callAuction', '集合竞价异动', [24, 25, 26, 27, 28, 29, 30, 31, 32, 33, 34, 35, 36]],
  ],
  plate: [['plateTrend', '走势异动', [2, 3, 4, 9, 10, 11]]],
}

/** Ids of groups and numbers of types; type 0 is stored as a text. */
export type Ticks = TreeNode['id'][]

export const treeOf = (mode: Mode): TreeNode[] =>
  shortLineSignalGroups[mode].map(([id, name, types]) => ({
    id,
    name,
    isExpand: true,
    children: types.map((type) => ({ id: type || '0', name: captions[type]! })),
  }))

export const allTicks = (mode: Mode): Ticks =>
  treeOf(mode).flatMap(({ id, children }) => [id, ...children!.map((type) => type.id)])

/**
 * False for ticks of groups alone: ['trend'] gives only NaN, while ['trend', '0'] holds type 0.
 */
export const hasType = (ticks: Ticks) => ticks.some((id) => !Number.isNaN(Number(id)))

/** In the catalogue's order; all of it until a choice was saved. */
export const chosenOf = (catalogue: readonly SignalCatalogueEntry[], ticks?: Ticks) =>
  catalogue.filter((entry) => ticks?.some((id) => Number(id) === entry.anomaly_signal_type) ?? true)
