/** Which tabs of a row are seen: `count` fit, and the indexes from `start` to before `end` are shown. */
export interface TabWindow {
  count: number
  start: number
  end: number
}

const TAB_WIDTH = 48
/** The width of "指标管理" and "窗口", in px. */
const FIXED_WIDTH = 72 + 48

/** How many tabs a row shows: one place is left for the list of the others. */
export const tabCountIn = (width: number) =>
  Math.max(0, Math.floor((width - FIXED_WIDTH) / TAB_WIDTH) - 1)

const endingAt = (selected: number, count: number): TabWindow => ({
  count,
  start: Math.max(0, selected + 1 - count),
  end: selected + 1,
})

/** Brings a tab into view. */
export function windowAround(selected: number, count: number, length: number): TabWindow {
  const leads = selected + count < length && selected + 1 < count
  return leads ? { count, start: selected, end: selected + count } : endingAt(selected, count)
}

/** The row has room for another number of tabs; the selected one stays in view. */
export function resized(before: TabWindow, count: number, selected: number): TabWindow {
  const start = count < before.count ? before.start : Math.max(0, before.start - 1)
  const end = count < before.count ? before.end - (before.count - count) : start + count
  return selected >= 0 && end <= selected ? endingAt(selected, count) : { count, start, end }
}

export const shownTabs = <T>(tabs: readonly T[], { count, start, end }: TabWindow) =>
  tabs.length <= count ? tabs : tabs.slice(start, Math.max(start, end))
