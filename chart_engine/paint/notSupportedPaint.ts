/*
 * Writes one translated text into a window and takes no part in its scale, since it has no values
 * to report.
 */
import { ChartStyleResource as style } from '../style/resource'
import { ChartTextResource } from '../style/texts'
import type { ChartPainter, Pen, WindowFrame } from '../types'

/** Says in the middle of an indicator's window why there is nothing else. */
export class NotSupportedPaint implements ChartPainter {
  readonly ClassName = 'NotSupportedPaint'
  IsShow = true

  constructor(
    public ChartFrame: WindowFrame,
    private readonly chart: { LanguageID: number },
  ) {}

  /**
   * The text is looked up at each draw, so another LanguageID shows from the next one on.
   */
  Draw(pen: Pen): void {
    const border = this.ChartFrame.ChartBorder
    pen.font = style.DefaultTextFont
    pen.fillStyle = style.DefaultTextColor
    pen.textAlign = 'center'
    pen.textBaseline = 'middle'
    // Centred below the title, not in the whole border: a title ending at 20 and a bottom at 100
    // put the text at y = 60.
    pen.fillText(
      ChartTextResource.GetText('Index-NotSupport', this.chart.LanguageID),
      border.GetLeft() + border.GetWidth() / 2,
      (border.GetTopTitle() + border.GetBottom()) / 2,
    )
  }

  GetMaxMin(): null {
    return null
  }
}
