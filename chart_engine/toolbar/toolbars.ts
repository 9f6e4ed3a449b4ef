import type { REDarorContainer } from '../container/redarorContainer'
import { isSettable } from '../container/indicators/kinds'
import { openIndicatorSettings, settingsEventOf } from '../container/windowClicks'
import { GetDevicePixelRatio } from '../pixel'
import { REDAROR_EVENT_ID as EVENT, type WindowFrame } from '../types'
import { BuildToolbarHtml, type DropdownName, type ToolbarContent } from './markup'
import { ToolbarElement, type ToolbarPosition } from './toolbarElement'

/** In CSS pixels. */
const HEIGHT = 20
const RIGHT_GAP = 4
/** What the main toolbar keeps above the prices, where they begin lower down. */
const LIFT = 10

/** What a toolbar with two dates takes. */
const RANGE_WIDTH = 232
/** What a toolbar takes with a word instead of dates, which would leave a chart no room for its title. */
const SHORT_RANGE_WIDTH = 138
/** The width of the shortest title. */
const TITLE_WIDTH = 40
/** The width of a button with an icon, and its gap. */
const BUTTON_WIDTH = 24

/** The toolbars in the titles of a chart's windows. A control that nobody listens to is not shown. */
export class Toolbars {
  /** Takes the main window's toolbar off the canvas. */
  private ToolbarHostElement: HTMLElement | null = null
  /** Room for a button of the page, right of the main window's toolbar. */
  private ToolbarDelayReservePx = 0
  private open?: DropdownName
  private readonly shown = new Map<WindowFrame, ToolbarElement>()

  constructor(private readonly chart: REDarorContainer) {}

  /** The element of the main window's toolbar. */
  get primary(): HTMLElement | undefined {
    return this.shown.get(this.chart.Frame.main)?.element
  }

  private get hasRange(): boolean {
    const { IsShowRangeToolbar, mapEvent } = this.chart
    return IsShowRangeToolbar && mapEvent.has(EVENT.ON_KLINE_TOOLBAR_RANGE_CHANGE)
  }

  private get hasRoomForDates(): boolean {
    const { canvasSize, Frame } = this.chart
    const room = (canvasSize.width - Frame.main.ChartBorder.GetLeft()) / GetDevicePixelRatio()
    return room >= RANGE_WIDTH + TITLE_WIDTH
  }

  /** The canvas x up to which a window's title may be written: half a number would be a wrong one. */
  titleEnd(frame: WindowFrame): number {
    return this.chart.canvasSize.width - this.widthOf(frame) * GetDevicePixelRatio()
  }

  private widthOf(frame: WindowFrame) {
    if (frame.Identify === 0) {
      if (!this.hasRange) return 0
      return this.hasRoomForDates ? RANGE_WIDTH : SHORT_RANGE_WIDTH
    }
    const { hasParameters, hasClose } = this.contentOf(frame)
    return (hasParameters ? BUTTON_WIDTH : 0) + (hasClose ? BUTTON_WIDTH : 0)
  }

  setHost(host: HTMLElement | null, reserve = 0): void {
    this.ToolbarHostElement = host
    this.ToolbarDelayReservePx = reserve
    this.CloseToolbarDropdown()
  }

  ToggleToolbarDropdown(name: DropdownName): void {
    if (this.open === name) return this.CloseToolbarDropdown()
    this.open = name
    addEventListener('keydown', this.pressInList, true)
    this.refresh()
  }

  CloseToolbarDropdown(): void {
    this.open = undefined
    removeEventListener('keydown', this.pressInList, true)
    this.refresh()
  }

  /** A list never has the focus, and its keys would act on the chart and the page beneath. Who types a code has left it. */
  private readonly pressInList = (event: KeyboardEvent) => {
    if (/^[\p{L}\d]$/u.test(event.key)) return this.CloseToolbarDropdown()
    if (event.key === 'Escape') this.CloseToolbarDropdown()
    else if (!this.shown.get(this.chart.Frame.main)?.pressInList(event.key)) return
    event.preventDefault()
    event.stopPropagation()
  }

  /** Brings all toolbars in line with the chart. */
  refresh(): void {
    const frames: WindowFrame[] = this.chart.Frame.SubFrame.map(({ Frame }) => Frame)
    for (const frame of this.shown.keys()) if (!frames.includes(frame)) this.ClearToolbar(frame)
    for (const frame of frames) this.DrawToolbar(frame)
  }

  private DrawToolbar(frame: WindowFrame) {
    const html = BuildToolbarHtml(this.contentOf(frame))
    const position = this.positionOf(frame)
    if (!html || !position) return this.ClearToolbar(frame)
    const toolbar =
      this.shown.get(frame) ??
      new ToolbarElement((role, value) => this.click(role, value, frame.Identify))
    this.shown.set(frame, toolbar)
    const dates = this.hasRoomForDates ? this.chart.ranges.ToolbarRangeState.Label : ''
    toolbar.show(html, dates, position)
  }

  private ClearToolbar(frame: WindowFrame) {
    this.shown.get(frame)?.element.remove()
    this.shown.delete(frame)
  }

  /** The main window's controls stay while the chart waits for data: they may be the way to get some. */
  private contentOf({ Identify: window, ModifyIndex, CloseIndex }: WindowFrame): ToolbarContent {
    const { chart } = this
    const { mapEvent, ranges } = chart
    const indicator = chart.WindowIndex[window]
    const hasParameters =
      ModifyIndex && isSettable(indicator) && mapEvent.has(settingsEventOf(chart))
    if (window > 0) {
      const isDrawn = chart.IsDrawStart && chart.HasData && indicator !== undefined
      return { hasParameters: isDrawn && hasParameters, hasClose: isDrawn && CloseIndex }
    }
    const { Value: selected, Locked: isLocked } = ranges.ToolbarRangeState
    return {
      ...(this.hasRange && {
        range: { options: ranges.GetProfileRangeOptions(), selected, isLocked },
      }),
      hasExport: chart.IsShowExportToolbar && mapEvent.has(EVENT.ON_KLINE_TOOLBAR_EXPORT),
      open: this.open,
      hasParameters,
      hasClose: false,
    }
  }

  private positionOf({ Identify, ChartBorder }: WindowFrame): ToolbarPosition | undefined {
    const isMain = Identify === 0
    const right = (isMain && this.ToolbarDelayReservePx) || RIGHT_GAP
    if (isMain && this.ToolbarHostElement) return { parent: this.ToolbarHostElement, right }
    const parent = this.chart.UIElement.parentElement
    if (!parent || this.chart.canvasSize.width <= 0) return undefined
    const ratio = GetDevicePixelRatio()
    const [from, height] = isMain
      ? [0, ChartBorder.GetTop() / ratio - LIFT]
      : [ChartBorder.GetTop() / ratio, ChartBorder.GetTitleHeight() / ratio]
    return { parent, top: from + Math.max(0, height - HEIGHT) / 2, right }
  }

  private click(role: string, value: string, window: number) {
    const { chart } = this
    const { ranges } = chart
    const withinList: Partial<Record<string, () => void>> = {
      'range-toggle': () => this.ToggleToolbarDropdown('range'),
      'export-toggle': () => this.ToggleToolbarDropdown('export'),
      'range-item-remove': () => ranges.RemoveToolbarCustomRangeOption(value),
    }
    const closing: Partial<Record<string, () => void>> = {
      'range-lock': () => ranges.toggleLock(),
      'range-item': () => ranges.EmitToolbarRangeChange(value),
      'export-item': () => chart.mapEvent.fire(EVENT.ON_KLINE_TOOLBAR_EXPORT, { value }),
      'index-param': () => openIndicatorSettings(chart, window),
      'index-close': () => this.closeWindow(window),
    }
    if (withinList[role]) return withinList[role]()
    this.CloseToolbarDropdown()
    closing[role]?.()
  }

  private closeWindow(window: number) {
    const { chart } = this
    const name = chart.WindowIndex[window]?.Name
    chart.RemoveIndexWindow?.(window)
    this.refresh()
    const event = chart.IsMinuteContainer()
      ? EVENT.ON_CLICK_INDEX_TREND_CLOSE
      : EVENT.ON_CLICK_INDEX_KLINE_CLOSE
    chart.mapEvent.fire(event, name, window)
  }

  dispose(): void {
    removeEventListener('keydown', this.pressInList, true)
    for (const frame of this.shown.keys()) this.ClearToolbar(frame)
  }
}
