import { IsFutures } from '@/dictionaries/market/keyTests'
import { IsCCICCCCI, IsCCICFFEX, IsCCICITICS } from '@/dictionaries/market/recordTests'
import { IndicatorPaint } from '../paint/indicatorPaint'
import {
  REDAROR_EVENT_ID as EVENT,
  type ChartPainter,
  type WindowFrame,
  type WindowIndicator,
} from '../types'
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
    const name = hit >= this.firstIndicator() ? chart.WindowIndex[hit]?.Name : ''
    chart.mapEvent.fire(EVENT.ON_SELECT_SUBINDEX, name ?? '')
  }

  /** Futures have a window for the open interest besides the one for the volume. */
  private firstIndicator(): number {
    const { Symbol, StockCodeKey: key, IsShowVolFrame } = this.chart
    const isCCIC = IsCCICFFEX(key) || IsCCICITICS(key) || IsCCICCCCI(key)
    const first = IsFutures(key ?? Symbol) && !isCCIC ? 3 : 2
    return IsShowVolFrame ? first : first - 1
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
    const least = IsFutures(chart.StockCodeKey ?? chart.Symbol) ? 3 : 2
    if (!chart.IsEnlargedIndex && body >= least) {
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

/** The open interest is shown as it is: it has neither parameters nor a way to be read. */
const FIXED = new Set(['CJL', 'CJL2'])
export const isSettable = (indicator?: WindowIndicator): indicator is WindowIndicator =>
  indicator !== undefined && !FIXED.has(indicator.Name)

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
