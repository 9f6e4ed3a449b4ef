import { OverlayStatus, type OverlayStatusId } from '../constants/states'
import { pricesBeside } from '../data/prices'
import type { KLineFrame } from '../frame/klineFrame'
import { ChartStyleResource as style } from '../style/resource'
import type { BarSeries, SlotRange, ValueRange } from '../types'
import type { BarGeometry } from './barGeometry'
import { BarsPaint, type BarColors } from './barsPaint'

/**
 * Another security over the main one. Both begin at one point on the left edge, so that what is seen
 * is which of them did better since.
 */
export class OverlayKLinePaint extends BarsPaint {
  readonly ClassName: string = 'ChartOverlayKLine'
  Name = 'Overlay-KLine'
  Data: BarSeries | null = null
  Symbol = ''
  Title = ''
  Color = ''
  Status: OverlayStatusId = OverlayStatus.Idle
  IsDelete = false
  Place = 0
  Px_precision?: number | null
  /** The main bars. */
  MainData: BarSeries | null = null
  /** The rows as they were received. */
  SourceData: BarSeries | null = null

  SetOption(option: { Color?: string; DrawType?: number }): void {
    if (option.Color) this.Color = option.Color
    if (option.DrawType !== undefined) this.DrawType = option.DrawType
  }

  protected colors(): BarColors {
    return { bars: [this.Color, this.Color, this.Color], line: this.Color }
  }

  /** Both securities end on the same newest bar. */
  protected override get lead(): number {
    return Math.max(0, (this.MainData?.length ?? 0) - (this.Data?.length ?? 0))
  }

  /** The close on the day of a main bar. */
  closeBeside(mainIndex: number): number | undefined {
    return this.Data?.Data[mainIndex - this.lead]?.Close ?? undefined
  }

  /** Takes this security's prices to those of the main one. */
  private get placing() {
    const first = Math.max(this.ChartFrame.viewport.offset, this.lead)
    const main = this.MainData?.columns.Close[first]
    const own = this.Data?.columns.Close[first - this.lead]
    return main && own ? pricesBeside(main, own) : { factor: 1, shift: 0 }
  }

  protected override geometry(slots?: SlotRange): BarGeometry {
    const geometry = super.geometry(slots)
    const { zero, perUnit } = geometry.scale
    const { factor, shift } = this.placing
    return { ...geometry, scale: { zero: zero + perUnit * shift, perUnit: perUnit * factor } }
  }

  override GetMaxMin(): ValueRange | null {
    const range = super.GetMaxMin()
    const { factor, shift } = this.placing
    return range && { Max: range.Max * factor + shift, Min: range.Min * factor + shift }
  }
}

const DEFAULT_COLOR = 2

/** An overlay in one of the colours for charts that compare a few securities. */
export class OverlayLinePaint extends OverlayKLinePaint {
  override readonly ClassName = 'OverlayLinePaint'

  constructor(
    frame: KLineFrame,
    private readonly LineColorIndex = 0,
  ) {
    super(frame)
    this.ReloadResource()
  }

  ReloadResource(): void {
    this.Color = style.OverlayChart.Color[this.LineColorIndex || DEFAULT_COLOR]!
  }
}
