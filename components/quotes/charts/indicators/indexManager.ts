import type { WindowOption } from '@/chart_engine'
import { indexIllustrationTable } from './illustrations'
import { alternativeIndicators, stripIndicators, type IndexControlItem } from './indicatorLists'
import { indexParamsThresholdTable, type ParameterBounds } from './parameterBounds'

/** A window of a chart of bars. */
export interface IndexWindow extends WindowOption {
  Index: string
  /** The indicator came from the lists that users choose from. */
  Overlay?: boolean
}

/** What choosing an indicator did to a chart that has few windows. */
export const Placed = { AfterMain: 0, AfterVolume: 1, Nowhere: 2 } as const
export type Placed = (typeof Placed)[keyof typeof Placed]

/**
 * Which indicator stands in which window of a chart of bars: the prices first, then the volume, the open
 * interest and the indicators that the user chose. The charts and the strip of indicators share it.
 */
export class IndexManager {
  windows: IndexWindow[] = []
  /** The prices and the one indicator that takes all room below them; otherwise empty. */
  enlargedWindow: IndexWindow[] = []
  /** The strip, from which new windows are filled first. */
  indexControlData: IndexControlItem[] = []
  isFirstGet = true
  readonly modify: boolean
  isEnlarged = false
  volIndexType = ''
  showVolFrame = true
  showCJLFrame = false
  private selected?: IndexWindow
  /** The window of the volume: in the list, or put aside while a security has none. */
  private volume?: IndexWindow

  constructor({ modify = false }: { modify?: boolean } = {}) {
    this.modify = modify
  }

  private window(Index: string, more: Partial<IndexWindow> = {}): IndexWindow {
    return { Index, Modify: this.modify, Change: false, ...more }
  }

  /** The selection stays with its window, wherever that moves; below 0 without one. */
  get selectedIndex(): number {
    return this.selected ? this.windows.indexOf(this.selected) : -1
  }
  set selectedIndex(index: number) {
    this.selected = this.windows[index]
  }

  /** The windows in view. */
  get shownWindows(): readonly IndexWindow[] {
    return this.isEnlarged ? this.enlargedWindow : this.windows
  }
  /** The indicator of the selected window, where that is one of the user's. */
  get selectedIndicator(): string | undefined {
    return this.selected?.Overlay ? this.selected.Index : undefined
  }

  /** Fills the windows anew. */
  getSubWindowData(
    windowCount: number,
    mainIndexType = 'MA6',
    volIndexType?: string,
  ): IndexWindow[] {
    this.volIndexType = volIndexType ?? this.volIndexType
    this.volume = this.window(this.volIndexType)
    this.setEnlarged(false)
    const fixed = [
      this.window(mainIndexType),
      ...(this.showVolFrame ? [this.volume] : []),
      ...(this.showCJLFrame ? [this.window('CJL2', { Modify: false })] : []),
    ]
    // The next choice replaces the selected indicator: it has to be one, and still there.
    const wanted = this.isFirstGet ? Infinity : Math.max(2, fixed.length, this.selectedIndex)
    this.isFirstGet = false
    this.windows = fixed.slice(0, windowCount)
    this.addIndexWindow(windowCount, this.indexControlData)
    this.addIndexWindow(windowCount, alternativeIndicators())
    this.selectedIndex = Math.min(wanted, this.windows.length - 1)
    return this.windows
  }

  /** Adds windows for indicators that are not shown yet, until there are so many. */
  addIndexWindow(windowCount: number, items: readonly IndexControlItem[]): number {
    const free = items.filter(({ indexType }) => this.isUpdateIndex(indexType))
    for (const { indexType } of free.slice(0, Math.max(0, windowCount - this.windows.length)))
      this.windows.push(this.window(indexType, { Overlay: true }))
    return this.windows.length
  }

  getIndexControlData(): IndexControlItem[] {
    return (this.indexControlData = stripIndicators())
  }
  updateIndexControlData(items: IndexControlItem[]): void {
    this.indexControlData = items
  }
  getAlternativeIndexData(): IndexControlItem[] {
    return alternativeIndicators()
  }

  updateIndex(indexType: string): void {
    if (this.selected) this.selected.Index = indexType
  }
  updateVolumeIndex(indexType: string): void {
    this.volIndexType = indexType
    if (this.volume) this.volume.Index = indexType
  }
  updateMainIndex(indexType: string): void {
    if (this.windows[0]) this.windows[0].Index = indexType
  }

  /** Whether no window shows the indicator. */
  isUpdateIndex(indexType: string): boolean {
    return !this.windows.some(({ Index }) => Index === indexType)
  }

  /** Gives the indicator a window of its own where there are none but those of prices, volume and open interest. */
  ifUpdateIndex(indexType: string): Placed {
    const needed = 2 + Number(this.showVolFrame) + Number(this.showCJLFrame)
    if (this.windows.length >= needed) return Placed.Nowhere
    const placed = this.selectedIndex > 0 ? Placed.AfterVolume : Placed.AfterMain
    this.getSubWindowData(needed, this.windows[0]?.Index)
    this.updateIndex(indexType)
    return placed
  }

  /** Shows an indicator and selects it. Where no window has it, it takes that of the selected one. */
  choose(indexType: string): void {
    this.setEnlarged(false)
    if (this.ifUpdateIndex(indexType) !== Placed.Nowhere) return
    if (this.isUpdateIndex(indexType)) this.updateIndex(indexType)
    else this.updateSelectedIndexByIndexType(indexType)
  }

  updateSelectedIndex(index: number): void {
    this.selectedIndex = index
  }
  updateSelectedIndexByIndexType(indexType: string): void {
    this.selectedIndex = this.windows.findIndex(({ Index }) => Index === indexType)
  }
  getIndexTypeByWindowIndex(index: number): string | undefined {
    return this.windows[index]?.Index
  }
  getIndexIllustrationByIndexType(indexType: string): string | undefined {
    return indexIllustrationTable[indexType]
  }
  getIndexParamsThreshold(indexType: string): ParameterBounds {
    return indexParamsThresholdTable[indexType] ?? {}
  }

  removeIndexTypeByIndex(index: number): void {
    this.setEnlarged(false)
    const [removed] = this.windows.splice(index, 1)
    if (removed === this.selected) this.selectedIndex = Math.min(index, this.windows.length - 1)
  }
  removeIndexTypeByIndexType(indexType: string): void {
    const index = this.windows.findIndex(({ Index }) => Index === indexType)
    if (index >= 0) this.removeIndexTypeByIndex(index)
  }

  setEnlarged(isEnlarged: boolean, index = 0): void {
    this.isEnlarged = isEnlarged
    const enlarged = this.windows[index]
    this.enlargedWindow = isEnlarged && index > 0 && enlarged ? [this.windows[0]!, enlarged] : []
  }
  updateEnlargedIndex(indexType: string): void {
    const enlarged = this.enlargedWindow[1]
    if (indexType && enlarged) enlarged.Index = indexType
  }

  /** Puts the volume aside or brings it back, unless the user has closed it. */
  setShowVolFrame(isShown: boolean): void {
    const { volume } = this
    if (isShown === this.showVolFrame) return
    this.showVolFrame = isShown
    if (!volume) return
    this.setEnlarged(false)
    if (isShown) this.windows.splice(1, 0, volume)
    else if (this.windows.includes(volume)) this.removeIndexTypeByIndex(1)
    else this.volume = undefined
  }
  /** Shows or hides the open interest from the next filling on. */
  setShowCJLFrame(isShown: boolean): void {
    this.showCJLFrame = isShown
  }
}
