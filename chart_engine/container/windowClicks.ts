import { IndicatorPaint } from '../paint/indicatorPaint'
import { REDAROR_EVENT_ID as EVENT, type ChartPainter, type WindowFrame } from '../types'
import { isChoice, isSettable } from './indicators/kinds'
import type { PointerPosition } from './pointerTool'
import type { REDarorContainer } from './redarorContainer'

/** A line of an indicator, for its settings. */
export interface IndicatorLine {
  Name: string
  Color: string
  /** "LINETHICK2" */
  LineWidth: string
}

/** Clicks that choose a window, and double clicks that open something of it. */
export class WindowClicks {
  constructor(private readonly chart: REDarorContainer) {}

  /** A click selects the window under it. */
  select({ x, y }: PointerPosition): void {
    const { chart } = this
    const windows = chart.Frame.SubFrame.map(({ Frame }) => Frame)
    const before = windows.findIndex(({ Selected }) => Selected)
    const hit = windows.findLastIndex(({ ChartBorder }, i) => i >= 1 && ChartBorder.isInBody(x, y))
    if (hit === before) return
    windows.forEach((window, i) => (window.Selected = i === hit))
    chart.Draw()
    chart.mapEvent.fire(EVENT.ON_SELECT_SUBINDEX, this.choiceIn(hit)?.Name ?? '')
  }

  /** The user's indicator in a window below the prices. It may stand right there: the volume can be closed. */
  private choiceIn(window: number) {
    const indicator = this.chart.WindowIndex[window]
    return window > 0 && isChoice(indicator) ? indicator : undefined
  }

  /** A double click on a title, an indicator window or the call auction; false for any other. */
  open({ x, y }: PointerPosition): boolean {
    const { chart } = this
    if (chart.isInCallAuction(x, y)) chart.mapEvent.fire(EVENT.ON_DBCLICK_CALLAUCTION)

    const borders = chart.Frame.SubFrame.map(({ Frame }) => Frame.ChartBorder)
    const title = borders.findIndex((border) => border.isInTitle(x, y))
    if (title >= 0) {
      openIndicatorSettings(chart, title)
      return true
    }
    const body = borders.findIndex((border) => border.isInBody(x, y))
    // An indicator that is alone below the prices has all room already.
    if (!chart.IsEnlargedIndex && this.choiceIn(body) && borders.length > 2) {
      chart.mapEvent.fire(EVENT.ON_ENLARGE_INDEX, body)
      return true
    }
    if (chart.IsEnlargedIndex && body >= 1) {
      chart.mapEvent.fire(EVENT.ON_UNENLARGE_INDEX)
      return true
    }
    return false
  }
}

export const settingsEventOf = (chart: REDarorContainer) =>
  chart.IsMinuteContainer() ? EVENT.ON_DBCLICK_TREND_INDEXTITLE : EVENT.ON_DBCLICK_INDEXTITLE

/** Tells what the settings of a window's indicator begin with. */
export function openIndicatorSettings(chart: REDarorContainer, window: number): void {
  const indicator = chart.WindowIndex[window]
  if (!isSettable(indicator)) return
  const lines = linesIn(chart.Frame.SubFrame[window]!.Frame, chart.ChartPaint)
  chart.mapEvent.fire(settingsEventOf(chart), window, lines, indicator.Arguments, indicator.Name)
}

/** The lines of a window's indicator, as they look now. */
function linesIn(frame: WindowFrame, paints: readonly ChartPainter[]): IndicatorLine[] {
  return paints.flatMap((paint) => {
    if (!(paint instanceof IndicatorPaint) || paint.ChartFrame !== frame) return []
    const { output, look } = paint
    if (output.Type !== 0) return []
    return { Name: output.Name, Color: look.color, LineWidth: `LINETHICK${look.lineWidth}` }
  })
}
