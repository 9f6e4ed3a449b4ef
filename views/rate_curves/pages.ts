import type { Component } from 'vue'
import PeriodAndCritenon from './PeriodAndCritenon.vue'
import { forwardColumns, spotColumns, type PointColumn } from './points'
import StandardComponent from './StandardComponent.vue'

/** In per cent. Both sides of a page have the same height. */
export type PageSizes = Record<'leftWidth' | 'topHeight', number>

export interface CurvePage {
  name: string
  side: Component
  /** The properties of the fixing side and of the closing side. */
  sides: { title: string; marketType: string; columns?: PointColumn[] }[]
}

const pageOf = (
  subject: string,
  side: Component,
  [fixing, closing]: [string, string],
  columns?: PointColumn[],
): CurvePage => ({
  name: `利率互换${subject}定盘（收盘）曲线`,
  side,
  sides: [
    { title: `利率互换${subject}定盘曲线`, marketType: fixing, columns },
    { title: `利率互换${subject}收盘曲线`, marketType: closing, columns },
  ],
})

export const pages = [
  pageOf('标准期限即期', StandardComponent, ['XBMM.SIRS.FC', 'XBMM.SIRS.C']),
  pageOf('全期限即期', PeriodAndCritenon, ['MMCFES.CASCD', 'MMCFES.CASCS'], spotColumns),
  pageOf('基准指标远期', PeriodAndCritenon, ['MMCFES.CSCD', 'MMCFES.CSCS'], forwardColumns),
]
