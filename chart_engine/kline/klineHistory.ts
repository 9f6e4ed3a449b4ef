import { Feature } from '@/dictionaries/features'
import {
  REDAROR_EVENT_ID as EVENT,
  type BarAnchor,
  type ExrightsEntry,
  type KLineDataPacket,
} from '../types'
import {
  followNewest,
  holdRange,
  isNewestInView,
  scrollBy,
  shiftForOlder,
  showNewest,
  showsAll,
  slotsFor,
} from '../viewport'
import { GetExrightsArray } from './exrightsByBar'
import { isMinuteFamily, KLineBars } from './klineBars'
import type { KLineChartContainer } from './klineChartContainer'
import { OlderBarRequests } from './olderBarRequests'

/** Older bars are asked for when fewer screens than this are left of them. */
const SCREENS_AHEAD = 1

/** What a chart shows before its bars come anew. */
export interface Place {
  first: BarAnchor
  offset: number
  isNewest: boolean
}

/** Brings the bars of packets into a chart: a history, live bars, pages of older bars. */
export class KLineHistory {
  readonly bars: KLineBars
  readonly older = new OlderBarRequests()

  constructor(private readonly chart: KLineChartContainer) {
    this.bars = new KLineBars(chart)
  }

  /** Takes a history; nothing in periods that have none. */
  receive(packet: KLineDataPacket): boolean {
    const { chart, bars } = this
    const rows = bars.read(packet)
    if (!rows) return false
    chart.Symbol = packet.symbol ?? ''
    chart.Name = packet.name ?? ''
    bars.receive(rows, packet.exrightsList ?? [])
    chart.viewport.first = packet.lead
    if (chart.viewport.held?.isRange) chart.viewport.held = undefined
    return true
  }

  /** Where the user is. */
  get place(): Place | undefined {
    const { viewport, mainLength, anchors } = this.chart
    if (!mainLength) return undefined
    const { offset } = viewport
    const first = anchors.at(offset)
    return { first, offset, isNewest: isNewestInView(viewport, mainLength) }
  }

  /** Shows the newest bars, or those of a place, with the cross where it was. */
  showPage(place?: Place): void {
    const { chart } = this
    const { viewport, mainLength } = chart
    viewport.count = slotsFor(viewport, chart.PageSize)
    showNewest(viewport, mainLength)
    const offset = place && chart.anchors.indexOf(place.first)
    if (offset === undefined) chart.cursor.leave()
    else {
      if (!place!.isNewest) scrollBy(viewport, mainLength, offset - viewport.offset)
      chart.cursor.shift(offset - place!.offset)
    }
    chart.BindMainData()
    this.markExrights()
    chart.refreshView()
  }

  /** A live bar replaces the newest one, or follows it. */
  update(packet: KLineDataPacket, replace: boolean): void {
    const { chart, bars } = this
    const rows = bars.read(packet)
    if (!bars.shown || !rows?.length) return
    const { offset } = chart.viewport
    const before = bars.shown.length
    const added = bars.merge(rows, replace && before > 0)
    followNewest(chart.viewport, before, added)
    const moved = chart.viewport.offset - offset
    // A new minute leaves the cross on its bar, a new day where it is on the screen.
    if (isMinuteFamily(chart.Period)) chart.cursor.follow(moved)
    else chart.cursor.shift(moved)
    chart.HasData = true
    chart.BindMainData()
    // An event of today had no bar before its first trade.
    if (added > 0) this.markExrights()
    chart.Draw(replace ? 'light' : 'full')
  }

  /**
   * A page of older bars comes in front, or more of those that are there may be shown. The bars on screen stay there,
   * and more of them fill what room there is.
   */
  append(packet: KLineDataPacket): void {
    const { chart, bars } = this
    const page = this.older.answered(chart.Period)
    if (!bars.shown) return
    chart.HasDownloadedAllData = packet.hasGotAllData ?? false
    if (!page) return
    const rows = bars.read(packet) ?? []
    const { lead } = packet
    page.IsEnd = rows.length === 0 && !lead
    if (rows.length && packet.exrightsList) bars.exrights = packet.exrightsList
    const hidden = chart.viewport.first ?? 0
    const added = bars.prepend(rows)
    chart.cursor.shift(added)
    shiftForOlder(chart.viewport, bars.shown.length, added, lead)
    if (added > 0 || hidden > (lead ?? 0)) {
      chart.BindMainData()
      this.markExrights()
      this.viewMoved()
    } else this.spreadAll()
    chart.refreshView()
  }

  /** The bars on screen may need older ones beside them, or for their averages. */
  viewMoved(): void {
    if (this.isNearOldest && !this.chart.HasDownloadedAllData) this.chart.DragDownloadData()
    else this.spreadAll()
  }

  /** Where no older bars can come, those that there are fill a view that has room for more. */
  private spreadAll(): void {
    const { chart } = this
    const { viewport, mainLength, ranges } = chart
    const isKept = chart.isLockKlineCount || ranges.ToolbarRangeState.Locked
    if (!chart.HasDownloadedAllData || isKept || !showsAll(viewport, mainLength)) return
    holdRange(viewport, viewport.offset, mainLength - 1)
    chart.refreshView()
  }

  /** Asks for older bars, once until they come. */
  askForOlder(): void {
    const { mapEvent } = this.chart
    if (mapEvent.has(EVENT.DOWNLOAD_NEWDATA))
      this.older.ask(() => mapEvent.fire(EVENT.DOWNLOAD_NEWDATA))
  }

  /** Days since the listing are few; minutes are too many, and their sums don't need them: see `SumsFrom`. */
  askForAll(): void {
    const { mapEvent, Period, HasDownloadedAllData } = this.chart
    if (mapEvent.has(EVENT.DOWNLOAD_ALLDATA) && !isMinuteFamily(Period) && !HasDownloadedAllData)
      this.older.askForAll(() => mapEvent.fire(EVENT.DOWNLOAD_ALLDATA))
  }

  private get isNearOldest(): boolean {
    const { offset, count, first = 0 } = this.chart.viewport
    return offset - first < count * SCREENS_AHEAD
  }

  setExrights(list: readonly ExrightsEntry[]): void {
    this.bars.exrights = list
    this.markExrights()
  }

  private markExrights() {
    const { chart, bars } = this
    if (chart.FeatureType !== Feature.QuotePage) return
    chart.exrights.data = GetExrightsArray(bars.shown?.Data ?? [], bars.exrights)
  }
}
