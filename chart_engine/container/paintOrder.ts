import type { ChartPainter } from '../types'

interface Paints {
  ChartPaint: readonly ChartPainter[]
  OverlayChartPaint: readonly ChartPainter[]
  ShowMainFrameIndex: boolean
  Frame: { SubFrame: readonly { OverlayIndex: readonly { ChartPaint: ChartPainter[] }[] }[] }
}

const AVERAGE_LINE = 'Minute-Average-Line'

/** The price line of an intraday chart lies above its average line. */
export function mainPaints({ ChartPaint, ShowMainFrameIndex }: Paints): ChartPainter[] {
  const first = ChartPaint.filter((paint) => paint.IsDrawFirst)
  const others = ChartPaint.filter((paint) => !paint.IsDrawFirst)
  if (ChartPaint.some(({ Name }) => Name === AVERAGE_LINE)) {
    const [price, average, ...rest] = others
    return [...first, average!, price!, ...rest]
  }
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
