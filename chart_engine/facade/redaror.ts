import {
  g_CBOTTimeData,
  g_COMEXTimeData,
  g_NYBOTTimeData,
  g_NYMEXTimeData,
} from '@/dictionaries/market/futuresExchanges'
import { zoomTableAt } from '../constants/zoom'
import { KLineTooltipFormat } from '../cursor/klineTooltip'
import { minuteTimes } from '../intraday/minuteTimes'
import { GetDevicePixelRatio, sharpLength } from '../pixel'
import type { ColorLookup } from '../style/defaults'
import { ChartStyleResource, type StyleOverride } from '../style/resource'
import { GetStyleConfig } from '../style/styleConfig'
import { ChartTextResource } from '../style/texts'
import type { ChartOption } from '../types'
import { builders, type AnyContainer } from './builders'
import { Forwarding, type ArgumentsOf } from './forwarded'

let lastId = 0

/**
 * The one object through which screens use the engine: it puts a canvas into an element, builds the
 * chart that an option asks for, and hands every call on to that chart.
 */
export class REDaror extends Forwarding {
  readonly CanvasElement: HTMLCanvasElement
  /** The chart of the last option that was accepted. */
  REDarorContainer: AnyContainer | null = null

  static Init(element: HTMLElement, colors?: ColorLookup): REDaror {
    if (colors) ChartStyleResource.SetColorLookup(colors)
    const chart = new REDaror(element)
    chart.OnSize()
    return chart
  }

  static SetStyle(override?: StyleOverride): void {
    if (override) ChartStyleResource.SetStyle(override)
  }
  static SetDomain(domain?: string, cacheDomain?: string): void {
    if (domain) ChartStyleResource.Domain = domain
    if (cacheDomain) ChartStyleResource.CacheDomain = cacheDomain
  }
  static SetPyIndexDomain(domain?: string): void {
    if (domain) ChartStyleResource.PyIndexDomain = domain
  }
  static SetTextResource(table: Record<string, string>, language: number): void {
    ChartTextResource.SetTextResource(table, language)
  }
  static GetLocalization = () => ChartTextResource
  static GetStyleConfig = GetStyleConfig
  static GetResource = () => ChartStyleResource
  static GetDevicePixelRatio = GetDevicePixelRatio
  /** How the trading hours of American futures are written. */
  static SetUSATimeType(type: number): void {
    for (const market of [g_NYMEXTimeData, g_COMEXTimeData, g_NYBOTTimeData, g_CBOTTimeData])
      market.TimeType = type
  }
  /** The times of a trading day's points. */
  static GetMinuteTimeStringData = () => ({ GetTimes: minuteTimes })
  /** Writes a bar as the text of a floating box. */
  static GetDivTooltipDataFormat = () => new KLineTooltipFormat()
  static GetKLineZoom = () => zoomTableAt(GetDevicePixelRatio())
  /** An identifier that is unique within the page. */
  static CreateGuid = () => `chart-${++lastId}`

  constructor(readonly DivElement: HTMLElement) {
    super()
    this.CanvasElement = document.createElement('canvas')
    this.CanvasElement.className = 'redaror-drawing'
    this.CanvasElement.id = REDaror.CreateGuid()
    this.CanvasElement.tabIndex = 0
    this.CanvasElement.style.outline = 'none'
    this.CanvasElement.style.display = 'block'
    if (!DivElement.hasChildNodes()) DivElement.append(this.CanvasElement)
  }

  /** False leaves the current chart as it is. */
  SetOption(option: ChartOption): boolean | undefined {
    this.ResetSizeWhenDevicePixelRatioChange()
    const build = builders.get(option.Type)
    if (!build || !option.Symbol) return false
    const container = build(this.CanvasElement, option)
    container.Symbol = option.Symbol
    applyToolbar(container, option)
    this.REDarorContainer?.dispose()
    this.REDarorContainer = container
    container.OnResize()
    return undefined
  }

  SetData(
    data: ArgumentsOf<'SetData'>[0],
    trendTimeRange?: unknown,
    splitTimeObj?: unknown,
    flag?: ArgumentsOf<'SetData'>[1],
  ): void {
    this.setCoordinateData(trendTimeRange, splitTimeObj)
    this.call('SetData', data, flag)
  }
  SetSimilarKlineData(
    data: unknown,
    trendTimeRange?: unknown,
    splitTimeObj?: unknown,
    flag?: boolean,
  ): void {
    this.setCoordinateData(trendTimeRange, splitTimeObj)
    this.call('SetSimilarKlineData', data, flag)
  }

  private setCoordinateData(trendTimeRange: unknown, splitTimeObj: unknown) {
    const store = (this.REDarorContainer as CoordinateOwner | null)?.g_MinuteCoordinateData
    if (splitTimeObj) store?.SetCoordinateData(trendTimeRange, splitTimeObj)
  }

  private call(name: string, ...args: unknown[]) {
    const container = this.REDarorContainer as Record<string, unknown> | null
    const operation = container?.[name]
    if (typeof operation === 'function') operation.apply(container, args)
  }

  Focus(): void {
    this.CanvasElement.focus()
  }

  /** The element has a new size. */
  OnSize(): void {
    this.ResetCanvasElementSize()
    this.REDarorContainer?.OnResize()
  }

  /** The canvas takes the whole CSS pixels of the element's inline size. */
  ResetCanvasElementSize(): void {
    const ratio = GetDevicePixelRatio()
    const { CanvasElement: canvas, DivElement: host } = this
    for (const side of ['width', 'height'] as const) {
      const length = parseInt(host.style[side], 10) || 0
      canvas.style[side] = `${sharpLength(length)}px`
      canvas[side] = length * ratio
    }
  }

  /** With both ratios, lengths kept in canvas pixels follow the change. */
  ResetSizeWhenDevicePixelRatioChange(newRatio?: number, oldRatio?: number): void {
    this.ResetCanvasElementSize()
    ChartStyleResource.UpdateStyle()
    const container = this.REDarorContainer
    if (!container) return
    container.ReloadResource()
    if (newRatio && oldRatio) this.ReSizeChartBorder(newRatio, oldRatio, container)
    container.OnResize()
  }

  ReSizeChartBorder(newRatio: number, oldRatio: number, container: AnyContainer): void {
    const scale = newRatio / oldRatio
    const { Frame } = container
    for (const side of ['Left', 'Right', 'Top', 'Bottom'] as const) Frame.ChartBorder[side] *= scale
    for (const { Frame: window } of Frame.SubFrame) {
      for (const length of ['TitleHeight', 'TopSpace', 'BottomSpace'] as const)
        window.ChartBorder[length] *= scale
    }
  }

  /** Reads the skin's colours anew. `ReloadResource` then gives them to the chart. */
  UpdateStyleAndDraw(): void {
    ChartStyleResource.UpdateStyle()
  }

  /** The chart reacts as to a key pressed on it. One that was pressed there it knows already. */
  SetChartKeyDownEvent(event: KeyboardEvent): void {
    if (event.target !== this.CanvasElement) this.REDarorContainer?.OnKeyDown(event)
  }

  /** Ends the chart and takes the canvas away. */
  dispose(): void {
    this.REDarorContainer?.dispose()
    this.REDarorContainer = null
    this.CanvasElement.remove()
  }
}

interface CoordinateOwner {
  g_MinuteCoordinateData?: { SetCoordinateData(sections: unknown, table: unknown): void }
}

function applyToolbar(container: AnyContainer, option: ChartOption) {
  const { Toolbar, IsAutoUpdate, AutoUpdateFrequency } = option
  Object.assign(container, {
    ...(IsAutoUpdate !== undefined && { IsAutoUpdate }),
    ...(AutoUpdateFrequency && { AutoUpdateFrequency }),
    ...(Toolbar?.ShowRange !== undefined && { IsShowRangeToolbar: Boolean(Toolbar.ShowRange) }),
    ...(Toolbar?.ShowExport !== undefined && { IsShowExportToolbar: Boolean(Toolbar.ShowExport) }),
  })
}
