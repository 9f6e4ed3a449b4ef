import type { ChartOption, InfoBoard } from '@/chart_engine'
import { Feature } from '@/dictionaries/features'

export interface HistoryLook {
  symbol: string
  isOnExchange: boolean
  drawType: number
  featureType: number
  KLineInfoBoard: InfoBoard
}

const untitled = (Index: string) => ({
  Index,
  Modify: false,
  Change: false,
  Close: false,
  TitleHeight: 0,
})
const axis = { IsShowLeftText: false, IsShowRightText: true, BottomSpace: 20 }

/** Bars over the face value that was dealt, or on an exchange over the turnover. */
export const historyOption = (look: HistoryLook): ChartOption<'银行间债券历史行情'> => ({
  Type: '银行间债券历史行情',
  Symbol: look.symbol,
  DragDownload: { Day: { Enable: true } },
  Windows: [untitled('MA6'), untitled(look.isOnExchange ? 'DBONDAMO' : 'BONDVOL')],
  IsShowCorssCursorInfo: true,
  Border: { Left: 10, Right: 60, Top: 8, Bottom: 20 },
  CorssCursorInfo: { IsShowCorss: false },
  ShowMainFrameIndex: false,
  Frame: [axis, axis],
  KLine: {
    Right: 1,
    PageSize: 100,
    IsShowTooltip: false,
    DrawType: look.drawType,
    DragMode: 2,
    ZoomType: 1,
    ZoomIndex: 11,
  },
  KLineTitle: { IsShow: false },
  IsApiPeriod: true,
  FeatureType: look.featureType,
  KLineInfoBoard: look.KLineInfoBoard,
  // The wheel leads to the next security on the quote page.
  EnableWheel: look.featureType !== Feature.QuotePage,
})
