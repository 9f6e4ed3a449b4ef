import { BarragePaint } from '../paint/barragePaint'
import type { Barrage } from '../types'
import type { Container } from './staticPicture'

/** Draws the animated paints one step further with every frame, above everything else. */
export class Animation {
  private frame: number | null = null

  constructor(
    private readonly chart: Pick<Container, 'ExtendChartPaint' | 'Frame' | 'IsOnTouch'>,
    private readonly draw: () => void,
  ) {}

  get isRunning(): boolean {
    return this.frame !== null
  }

  /** Lets remarks fly over the chart; further ones may be added to the list that is answered. */
  start(option?: { BarrageList?: readonly Barrage[] }): Barrage[] {
    const { ExtendChartPaint, Frame } = this.chart
    let barrage = ExtendChartPaint.find((paint) => paint instanceof BarragePaint)
    if (!barrage) {
      barrage = new BarragePaint(Frame.main.ChartBorder)
      barrage.SetOption(option)
      ExtendChartPaint.push(barrage)
    }
    this.frame ??= requestAnimationFrame(this.step)
    return barrage.BarrageList
  }

  private readonly step = () => {
    this.frame = requestAnimationFrame(this.step)
    // What the user drags goes first.
    if (this.chart.IsOnTouch) return
    for (const paint of this.chart.ExtendChartPaint) if (paint.IsAnimation) paint.IsMoveStep = true
    this.draw()
  }

  stop(): void {
    if (this.frame !== null) cancelAnimationFrame(this.frame)
    this.frame = null
  }
}
