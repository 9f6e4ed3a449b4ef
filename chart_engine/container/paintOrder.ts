import type { ChartPainter } from '../types'

interface Paints {
  ChartPaint: readonly ChartPainter[]
  OverlayChartPaint: readonly ChartPainter[]
  ShowMainFrameIndex: boolean
  Frame: { SubFrame: readonly { OverlayIndex: readonly { ChartPaint: ChartPainter[] }[] }[] }
}

/** The chart's own, lowest first. The lines over its prices can be hidden. */
export function mainPaints({ ChartPaint, ShowMainFrameIndex }: Paints): ChartPainter[] {
  const first = ChartPaint.filter((paint) => paint.IsDrawFirst)
  const others = ChartPaint.filter((paint) => !paint.IsDrawFirst)
  const isHidden = ({ ClassName, ChartFrame }: ChartPainter) =>
    !ShowMainFrameIndex && ClassName === 'ChartLine' && ChartFrame.Identify === 0
  return [...first, ...others.filter((paint) => !isHidden(paint))]
}

/** Everything that is drawn into the windows, lowest first. */
export function paintOrder(chart: Paints): ChartPainter[] {
  const overlayIndicators = chart.Frame.SubFrame.flatMap(({ OverlayIndex }) =>
    OverlayIndex.flatMap(({ ChartPaint }) => ChartPaint),
  )
  return [...mainPaints(chart), ...chart.OverlayChartPaint, ...overlayIndicators].filter(
    ({ IsShow }) => IsShow,
  )
}
