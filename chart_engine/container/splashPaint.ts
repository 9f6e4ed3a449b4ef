/*
 * Writes one line of text in the middle of the canvas. The windows around it are not drawn here,
 * and Draw doesn't look at IsEnableSplash itself.
 */
import { ChartStyleResource as style } from '../style/resource'
import { ChartTextResource } from '../style/texts'
import type { Pen } from '../types'
import type { REDarorContainer } from './redarorContainer'

/** The waiting screen: the windows without their data, and a word in the middle. */
export class SplashPaint {
  IsEnableSplash = false
  SplashTitle = ''

  Draw(
    pen: Pen,
    { canvasSize, LanguageID }: Pick<REDarorContainer, 'canvasSize' | 'LanguageID'>,
  ): void {
    pen.font = style.DefaultTextFont
    pen.fillStyle = style.DefaultTextColor
    pen.textAlign = 'center'
    pen.textBaseline = 'middle'
    // An empty title gives way to the loading text in the language of the chart.
    const text = this.SplashTitle || ChartTextResource.GetText('Splash-Loading', LanguageID)
    pen.fillText(text, canvasSize.width / 2, canvasSize.height / 2)
  }
}
