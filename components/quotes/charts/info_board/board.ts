import { ref, shallowRef } from 'vue'
import { isEqual } from '@/app_shell/utils/objects'
import { GetDevicePixelRatio } from '@/chart_engine/pixel'
import type { ChartContainer, InfoBoard, InfoBoardPoint } from '@/chart_engine'
import { Feature } from '@/dictionaries/features'
import { completePoint } from './completePoint'
import { marketTypeOf } from './marketType'
import { infoRows, type InfoRow } from './rows'
import type { BoardChart, KlineInfoData } from './types'

/** Kinds of charts whose screen takes no records of others, by their container. */
const ownContainers: Readonly<Partial<Record<string, string>>> = {
  KLINE: 'KLineChartContainer',
  TREND: 'MinuteChartContainer',
}

const isSuspended = ({ TradeStatus = '' }: BoardChart) => ['SUSP', 'STOPT'].includes(TradeStatus)

/**
 * Gets the record under the cursor of a chart and says what it holds, in words. The box that shows it is `InfoBox`;
 * whoever wants the record itself is told of each new one.
 */
export class KLineInfoBoard implements InfoBoard {
  /** False for charts that never show the box. */
  IsGlobalShowTooltipBoard = true
  /** The user asked for the box. */
  IsShowTooltip = false
  /** The user moves the box, or it keeps out of the cursor's way. */
  readonly KLineInfoBoardMode = ref<'DRAG' | 'AUTO'>('DRAG')
  readonly side = ref<'left' | 'right'>('left')
  KlineInfoData?: KlineInfoData
  /** Whoever listens has been told of a record of this security. */
  private isTold = false
  /** The kind of chart that the screen shows; all records count without one. */
  currentChartType = ''
  /** What the box says; nothing while it is hidden. */
  readonly rows = shallowRef<readonly InfoRow[]>([])
  /** The width of the box, in CSS pixels. */
  boxWidth = 0
  /** The width of the axis on the right, which the box leaves free, in CSS pixels. */
  readonly axisWidth = ref(0)

  constructor(private readonly onPoint: (record: KlineInfoData) => void = () => {}) {}

  /** Another chart is shown, which has yet to tell its record. The screen forgets that of another security by itself. */
  begin(chartType: string, isOtherSecurity: boolean): void {
    this.clear()
    this.KlineInfoData = undefined
    this.currentChartType = chartType
    if (isOtherSecurity) this.isTold = false
  }

  CreateInfoBoard(point: InfoBoardPoint, container: ChartContainer): void {
    const chart = container as BoardChart
    if (!this.accepts(point, chart)) return
    if (point.isEmpty) return this.forget(point, chart)
    if (isSuspended(chart)) return this.clear()
    const type = marketTypeOf(chart)
    const record = completePoint(point, chart, type)
    // The same record comes with every frame.
    if (!isEqual(record, this.KlineInfoData)) this.onPoint(record)
    this.KlineInfoData = record
    this.isTold = true
    const isShown =
      this.IsShowTooltip && this.IsGlobalShowTooltipBoard && chart.FeatureType === Feature.QuotePage
    if (!isShown) return this.clear()
    this.rows.value = infoRows(record, chart, type)
    if (this.KLineInfoBoardMode.value === 'AUTO') this.keepAway(chart)
  }

  /**
   * Whoever was told of a record learns that it holds no more. That of the chart before stands until the next one has
   * its data, and goes if these are empty.
   */
  private forget({ chartType }: InfoBoardPoint, { IsDrawStart }: BoardChart) {
    if (this.KlineInfoData || (this.isTold && IsDrawStart)) {
      this.onPoint({ chartType, isEmpty: true })
      this.isTold = false
    }
    this.KlineInfoData = undefined
    this.clear()
  }

  private accepts({ chartType }: InfoBoardPoint, chart: BoardChart): boolean {
    if (!chart.StockCodeKey) return false
    if (this.currentChartType === 'FUND') return chart.IsFund === true
    const own = ownContainers[this.currentChartType]
    return !own || own === chartType
  }

  /** Takes the box to the other side of the chart when the cursor comes near. */
  private keepAway({ LastPoint, Frame, UIElement }: BoardChart) {
    const ratio = GetDevicePixelRatio()
    const x = Math.trunc((LastPoint.X ?? 0) / ratio)
    // The cursor stands outside of the chart while the pointer is elsewhere.
    if (x > UIElement.clientWidth) return
    this.axisWidth.value = Frame.ChartBorder.Right / ratio
    const right = UIElement.clientWidth - this.axisWidth.value
    if (x + this.boxWidth > right) this.side.value = 'left'
    else if (x - Frame.ChartBorder.Left / ratio < this.boxWidth) this.side.value = 'right'
  }

  /** Without a chart the request comes from the box itself. */
  SetIsShowTooltip(chart: ChartContainer | null, isShown: boolean): void {
    if (!this.IsGlobalShowTooltipBoard || (chart && isSuspended(chart as BoardChart))) return
    this.IsShowTooltip = isShown
    if (!isShown) this.clear()
    else if (chart) chart.DrawDynamicInfo()
  }

  SetKLineInfoBoardMode(mode: 'DRAG' | 'AUTO'): void {
    if (this.IsGlobalShowTooltipBoard) this.KLineInfoBoardMode.value = mode
  }

  /** Hides the box until the next record. */
  clear(): void {
    if (this.rows.value.length) this.rows.value = []
  }
}
