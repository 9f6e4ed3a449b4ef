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
  selectedIndex = -1
  readonly modify: boolean
  isEnlarged = false
  volIndexType = ''
  showVolFrame = true
  showCJLFrame = false
  /** The volume was put aside, and not closed by the user. */
  private isVolumeDue = true

  constructor({ modify = false }: { modify?: boolean } = {}) {
    this.modify = modify
  }

  private window(Index: string, more: Partial<IndexWindow> = {}): IndexWindow {
    return { Index, Modify: this.modify, Change: false, ...more }
  }

  /** Nothing for a security without volume, nor after the user has closed it. */
  get volumeWindow(): IndexWindow | undefined {
    const second = this.windows[1]
    return second?.Overlay || second?.Index === OPEN_INTEREST ? undefined : second
  }
  /** The indicator of the selected window, where that is one of the user's. */
  get selectedIndicator(): string | undefined {
    const selected = this.windows[this.selectedIndex]
    return selected?.Overlay ? selected.Index : undefined
  }

  /** Fills the windows anew. */
  getSubWindowData(
    windowCount: number,
    mainIndexType = 'MA6',
    volIndexType?: string,
  ): IndexWindow[] {
    this.volIndexType = volIndexType ?? this.volIndexType
    this.isVolumeDue = true
    const fixed = [
      this.window(mainIndexType),
      ...(this.showVolFrame ? [this.window(this.volIndexType)] : []),
      ...(this.showCJLFrame ? [this.window(OPEN_INTEREST, { Modify: false })] : []),
    ]
    this.windows = fixed.slice(0, windowCount)
    if (windowCount < fixed.length) {
      this.selectedIndex = Math.min(this.selectedIndex, windowCount - 1)
    } else {
      this.addIndexWindow(windowCount, this.indexControlData)
      this.addIndexWindow(windowCount, alternativeIndicators())
      if (this.windows.length === 2) this.selectedIndex = 1
      else if (this.windows.length > 2) {
        // The next choice replaces the selected indicator: it has to be one, and still there.
        const wanted = Math.max(2, fixed.length, this.selectedIndex)
        this.selectedIndex = Math.min(wanted, this.windows.length - 1)
      }
    }
    if (this.isFirstGet) this.selectedIndex = this.windows.length - 1
    this.isFirstGet = false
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
    const selected = this.windows[this.selectedIndex]
    if (selected) selected.Index = indexType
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

  /** Gives the indicator a window of its own where prices or volume are selected. */
  ifUpdateIndex(indexType: string): Placed {
    const { selectedIndex, showVolFrame } = this
    const indicator = this.window(indexType, { Overlay: true })
    if (selectedIndex === 0) {
      if (showVolFrame) this.windows.push(this.window(this.volIndexType))
      this.windows.push(indicator)
      this.selectedIndex = this.windows.length - 1
      return Placed.AfterMain
    }
    if (selectedIndex === 1 && this.volumeWindow) {
      this.windows.push(indicator)
      this.selectedIndex = 2
      return Placed.AfterVolume
    }
    return Placed.Nowhere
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
    this.windows.splice(index, 1)
    // The selection stays with its window.
    if (this.selectedIndex > index || this.selectedIndex >= this.windows.length)
      this.selectedIndex--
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
      this.windows.splice(1, 0, this.window(this.volIndexType))
      if (this.selectedIndex > 0 || this.windows.length === 2) this.selectedIndex++
    }
  }
  /** From the next filling on. */
  setShowCJLFrame(isShown: boolean): void {
    this.showCJLFrame = isShown
  }
}
