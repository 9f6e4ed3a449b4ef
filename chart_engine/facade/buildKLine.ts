/*
 * Turns an option into a ready K-line container, for whichever container class is passed in. The
 * outer call fixes the class, and the returned function does the building. Settings of the
 * container and its view come first, then `Create` makes the windows, and after it come the steps
 * that reach into the frame: title, border, axes and the content of each window. Data is not
 * loaded here; the facade sets the symbol afterwards.
 */
import { KLineChartContainer } from '../kline/klineChartContainer'
import { GetDevicePixelRatio } from '../pixel'
import { TITLE_ROW } from '../title/klineTitle'
import type { ChartOption, KLineOption } from '../types'
import { setAxes, setBorder, setCommon, setCursor, setIndexParameters } from './optionSteps'
import { setWindow } from './windowOption'

/** Builds a chart of a K-line kind. */
export const buildKLine =
  <Chart extends KLineChartContainer>(Kind: new (canvas: HTMLCanvasElement) => Chart) =>
  (canvas: HTMLCanvasElement, option: ChartOption): Chart => {
    const container = new Kind(canvas)
    const kline = option.KLine ?? {}
    setCommon(container, option)
    setIndexParameters(container, option)
    container.NetworkFilter = option.NetworkFilter
    container.HttpRequest = option.HttpRequest
    container.IsApiPeriod = option.IsApiPeriod ?? false
    container.ShowMainFrameIndex = option.ShowMainFrameIndex ?? true
    container.DragDownload.Day.Enable = option.DragDownload?.Day?.Enable ?? false
    container.DragDownload.Minute.Enable = option.DragDownload?.Minute?.Enable ?? false
    setView(container, kline, option.ZoomIndex)

    // An empty list of windows counts as none, hence `||`: the chart gets one window either way.
    container.Create(option.Windows?.length || 1)
    container.KLineDrawType = kline.DrawType ?? 0
    container.mainPaint.GapAmount = kline.GapAmount ?? 0
    container.mainPaint.IsShowMaxMinPrice = kline.IsShowMaxMinPrice ?? true
    container.SetKLineInfo(kline.Info ?? [])
    setTitle(container, option)
    setCursor(container, option)
    setBorder(container, option)
    setAxes(container, option)
    option.Windows?.forEach((entry, window) => setWindow(container, entry, window))
    container.ChangeCoordinateType(option.CoordinateType ?? 0)
    if (option.Language) container.SetLanguage(option.Language)
    return container
  }

function setView(container: KLineChartContainer, kline: KLineOption, zoomIndex?: number) {
  container.Right = kline.Right ?? 0
  container.Period = kline.Period ?? 0
  container.PageSize = kline.PageSize ?? 0
  container.DragMode = kline.DragMode ?? container.DragMode
  container.ZoomType = kline.ZoomType ?? 0
  // The K-line's own zoom wins over that of the whole option, and the container's default stands
  // when both are missing. Index 0 is a real choice, which `??` keeps. The next line copies the
  // result, so it must stay after this one.
  container.ZoomIndex = kline.ZoomIndex ?? zoomIndex ?? container.ZoomIndex
  container.InitialZoomIndex = container.ZoomIndex
  container.isLockKlineCount = kline.isLockKlineCount ?? false
  // A count of 0 or none leaves the viewport's hold untouched.
  if (kline.LockKlineCount)
    container.viewport.held = { count: kline.LockKlineCount, isRange: false }
  container.IsShowTooltip = kline.IsShowTooltip ?? true
  container.IsShowStatistics = kline.IsShowStatistics ?? container.IsShowStatistics
}

/** The bar's own title takes a second row above that of the indicator. */
function setTitle(container: KLineChartContainer, { KLineTitle }: ChartOption) {
  // Shown unless switched off by an explicit false; an option without `KLineTitle` shows it too.
  // When hidden, the title height of the main window stays as `Create` left it.
  const isShown = KLineTitle?.IsShow !== false
  container.TitlePaint[0]!.IsShow = isShown
  if (isShown) container.Frame.main.ChartBorder.TitleHeight = 2 * TITLE_ROW * GetDevicePixelRatio()
}
