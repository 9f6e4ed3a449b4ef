import type { WindowOption } from '@/chart_engine'
import { indexIllustrationTable } from './illustrations'
import { alternativeIndicators, stripIndicators, type IndexControlItem } from './indicatorLists'
import { indexParamsThresholdTable, type ParameterBounds } from './parameterBounds'

/** A window of a chart of bars. */
export interface IndexWindow extends WindowOption {
  Index: string
  /** It came from the lists of indicators. */
  Overlay?: boolean
}

const OPEN_INTEREST = 'CJL2'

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
  /** The volume was put aside, and not closed by the user. */
  private isVolumeDue = true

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

  /** Nothing for a security without volume, nor after the user has closed it. */
  get volumeWindow(): IndexWindow | undefined {
    const second = this.windows[1]
    return second?.Overlay || second?.Index === OPEN_INTEREST ? undefined : second
  }
  /** The windows in view. */
  get shownWindows(): readonly IndexWindow[] {
    return this.isEnlarged ? this.enlargedWindow : this.windows
  }
  /** The indicator of the selected window, where that is one of the user's. */
  get selectedIndicator(): string | undefined {
    return this.selected?.Overlay ? this.selected.Index : undefined
  }

  /** Those that come before the indicators of the user. */
  private fixedWindows(mainIndexType: string): IndexWindow[] {
    return [
      this.window(mainIndexType),
      ...(this.showVolFrame ? [this.window(this.volIndexType)] : []),
      ...(this.showCJLFrame ? [this.window(OPEN_INTEREST, { Modify: false })] : []),
    ]
  }

  /** Fills the windows anew. */
  getSubWindowData(
    windowCount: number,
    mainIndexType = 'MA6',
    volIndexType?: string,
  ): IndexWindow[] {
    this.volIndexType = volIndexType ?? this.volIndexType
    this.isVolumeDue = true
    this.setEnlarged(false)
    const fixed = this.fixedWindows(mainIndexType)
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
    if (this.volumeWindow) this.volumeWindow.Index = indexType
  }
  updateMainIndex(indexType: string): void {
    if (this.windows[0]) this.windows[0].Index = indexType
  }

  /** Whether no window shows the indicator. */
  isUpdateIndex(indexType: string): boolean {
    return !this.windows.some(({ Index }) => Index === indexType)
  }

  /** Gives the indicator a window of its own where there is room for none of the user's yet. */
  ifUpdateIndex(indexType: string): Placed {
    const main = this.windows[0]?.Index ?? 'MA6'
    const needed = this.fixedWindows(main).length + 1
    if (this.windows.length >= needed) return Placed.Nowhere
    const placed = this.selectedIndex > 0 ? Placed.AfterVolume : Placed.AfterMain
    this.getSubWindowData(needed, main)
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

  /** Puts the volume aside or brings it back, with the indicator that it had. */
  setShowVolFrame(isShown: boolean): void {
    if (isShown === this.showVolFrame) return
    this.showVolFrame = isShown
    if (!isShown) {
      this.isVolumeDue = this.volumeWindow !== undefined
      if (this.isVolumeDue) this.removeIndexTypeByIndex(1)
    } else if (this.isVolumeDue && this.windows.length) {
      this.setEnlarged(false)
      this.windows.splice(1, 0, this.window(this.volIndexType))
    }
  }
  /** From the next filling on. */
  setShowCJLFrame(isShown: boolean): void {
    this.showCJLFrame = isShown
  }
}
