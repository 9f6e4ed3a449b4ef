import type { KLineFrame } from '../frame/klineFrame'
import type {
  IndicatorArgument,
  IndicatorDefinition,
  IndicatorParameters,
  RequestHost,
  StoredIndicatorParameters,
} from '../types'
import { copyArguments, lineStyles, toParameters } from './indicators/settings'
import type { WindowIndicators } from './indicators/windowIndicators'
import type { OverlayOption } from './overlayColors'
import type { Overlay, Overlays } from './overlays'
import { REDarorContainer } from './redarorContainer'

/** The moving average of the main window is kept under the key of its definition. */
const parameterKey = (name: string) => (name === 'MA' ? 'MA6' : name)

/** A chart whose windows show indicators, each with the parameters and the line styles of the user. */
export abstract class IndicatorContainer<
  F extends KLineFrame = KLineFrame,
  Packet = unknown,
> extends REDarorContainer<F> {
  NetworkFilter: RequestHost['NetworkFilter']
  HttpRequest: RequestHost['HttpRequest']
  /** The shares in one unit of the bars' volume. */
  PointerToShares?: number
  protected abstract readonly windows: WindowIndicators
  protected abstract readonly overlays: Overlays<Overlay, Packet>

  definitionOf(name: string): IndicatorDefinition | null {
    return this.windows.definitionOf(name)
  }
  CreateWindowIndex(window: number): void {
    this.windows.bind(window)
  }
  BindIndexData(window: number): void {
    this.windows.bind(window)
  }

  UpdateWindowIndex(window: number): void {
    this.windows.bind(window)
    this.Draw()
  }
  UpdateWindowIndexByIndexArgs(window: number, args: IndicatorArgument[]): void {
    this.changeIndicator(window, { Arguments: copyArguments(args) })
  }
  UpdateIndexStyleByArgs(window: number, styles: StoredIndicatorParameters['stylesArgs']): void {
    this.changeIndicator(window, { LineStyleTable: lineStyles(styles) })
  }
  ResetIndexParams(window: number, parameters: StoredIndicatorParameters): void {
    this.changeIndicator(window, toParameters(parameters))
  }

  private changeIndicator(window: number, change: Partial<IndicatorParameters>) {
    const indicator = this.WindowIndex[window]
    if (!indicator) return
    Object.assign(indicator, change)
    this.UpdateWindowIndex(window)
  }

  /** The user's settings of all indicators. Those that are shown take them at once, the others when they are made. */
  UpdateIndexParams(mainName: string, table: Record<string, StoredIndicatorParameters> = {}): void {
    for (const [name, parameters] of Object.entries(table)) {
      const key = parameterKey(name)
      this.CustomIndexParamsData.set(key, toParameters(parameters))
      const shown = this.WindowIndex.findIndex((indicator) => indicator?.ID === key)
      const window = name === mainName ? 0 : shown
      if (window >= 0) this.ResetIndexParams(window, parameters)
    }
  }

  /** Keeps the settings without computing anything: the indicators made later take them. */
  SetIndexParams(window: number, parameters: StoredIndicatorParameters): void {
    const indicator = this.WindowIndex[window]
    if (indicator) this.CustomIndexParamsData.set(indicator.ID, toParameters(parameters))
  }

  // Overlaid securities

  OverlaySymbol(symbol: string, option?: OverlayOption, packet?: Packet): boolean {
    const isAdded = this.overlays.add(symbol, option, packet)
    if (isAdded) this.Draw()
    return isAdded
  }
  DeleteOverlaySymbol(symbol: string): boolean {
    const isRemoved = this.overlays.remove(symbol)
    if (isRemoved) this.Draw()
    return isRemoved
  }
  ClearOverlaySymbol(): void {
    this.overlays.remove()
    this.Draw()
  }
  /** After a change of period or adjustment every overlay waits for new rows. */
  ResetOverlaySymbolStatus(): void {
    this.overlays.reset()
  }
  getSettingOverlayColor(): string | undefined {
    return this.overlays.freeColor()
  }
}
