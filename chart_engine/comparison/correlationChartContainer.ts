import { buildKLine } from '../facade/buildKLine'
import type { BarColors } from '../paint/barsPaint'
import { KLinePaint } from '../paint/klinePaint'
import { OverlayLinePaint } from '../paint/overlayKLinePaint'
import { ChartStyleResource as style } from '../style/resource'
import { REDAROR_EVENT_ID as EVENT, type ChartOption } from '../types'
import { FitAllChartContainer } from './fitAllChartContainer'

/** Beside another security the bars have one colour, by which they are told from that one's. */
class ComparedKLinePaint extends KLinePaint {
  constructor(private readonly chart: CorrelationChartContainer) {
    super(chart.Frame.main)
  }

  protected override colors(): BarColors {
    const line = style.OverlayChart.Color[this.chart.MainLineColorIndex]!
    const isCompared = this.chart.OverlayChartPaint.length > 0
    return { line, bars: isCompared ? [line, line, line] : super.colors().bars }
  }
}

/** Two securities over one another. Their title is the screen's, which is told the bars under the cursor. */
export class CorrelationChartContainer extends FitAllChartContainer {
  override ClassName = 'CorrelationChartContainer'
  /** Indexes among the skin's colours for compared lines. */
  MainLineColorIndex = 2
  OverlayLineColorIndex = 3

  override CreateMainKLine(): void {
    super.CreateMainKLine()
    this.ChartPaint[0] = new ComparedKLinePaint(this)
    const Draw = () => this.EmitCursorData(this.cursorDataIndex)
    this.ExtendChartPaint.push({ IsDynamic: true, DrawAfterTitle: true, Draw })
  }

  override createOverlayPaint(): OverlayLinePaint {
    return new OverlayLinePaint(this.Frame.main, this.OverlayLineColorIndex)
  }

  /** Tells the main bar and, with an overlay, that one's bar of the same day. */
  EmitCursorData(index: number): void {
    if (!this.mainLength) return
    const fromEnd = Math.floor(index) - this.mainLength
    const [overlay] = this.OverlayChartPaint as OverlayLinePaint[]
    const bars = [this.mainPaint, overlay ?? []].flat().map(({ Data }) => Data?.Data.at(fromEnd))
    this.mapEvent.fire(EVENT.ON_DYNAMICTITLE_DRAW, bars)
  }
}

export function CreateCorrelationChart(canvas: HTMLCanvasElement, option: ChartOption) {
  const chart = buildKLine(CorrelationChartContainer)(canvas, option)
  chart.MainLineColorIndex = option.KLine?.MainLineColorIndex ?? chart.MainLineColorIndex
  chart.OverlayLineColorIndex = option.KLine?.OverlayLineColorIndex ?? chart.OverlayLineColorIndex
  return chart
}
