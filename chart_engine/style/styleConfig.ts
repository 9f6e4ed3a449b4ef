/*
 * Offers a fixed dark look as an override, which has no effect until it is passed to `SetStyle`
 * and has to be passed again after `UpdateStyle`.
 */
import type { StyleOverride } from './resource'

export const StyleConfigId = { BLACK_ID: 1 } as const

/**
 * AreaPriceColor below repeats the text colour with an alpha of 1a, about 0.1, so change the two
 * together.
 */
const [up, down, text, line, ground] = ['#f04848', '#2fbf71', '#c8ccd4', '#2e323c', '#14161b']

/** A built-in look for `SetStyle`, for pages that have no skin; null for an unknown one. */
export function GetStyleConfig(id: number): StyleOverride | null {
  // Callers must check for null, since `SetStyle` reads members of what it gets.
  if (id !== StyleConfigId.BLACK_ID) return null
  return {
    UpBarColor: up,
    DownBarColor: down,
    UnchagneBarColor: text,
    UpTextColor: up,
    DownTextColor: down,
    UnchagneTextColor: text,
    DefaultTextColor: text,
    CloseLineColor: text,
    TooltipBGColor: ground,
    FrameBorderPen: line,
    FrameSplitPen: line,
    FrameDotSplitPen: text,
    FrameSplitTextColor: text,
    FrameTitleBGColor: ground,
    FrameTitleTextColor: text,
    CorssCursorBGColor: line,
    CorssCursorTextColor: text,
    CorssCursorVPenColor: text,
    CorssCursorHPenColor: text,
    Minute: { PriceColor: text, AvPriceColor: '#e8c547', AreaPriceColor: '#c8ccd41a' },
  }
}
