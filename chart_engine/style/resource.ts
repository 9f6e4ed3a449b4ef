import { GetDevicePixelRatio } from '../pixel'
import { defaultStyle, FONT_FAMILY, type ChartStyle, type ColorLookup } from './defaults'

type PartialStyle = {
  [K in keyof ChartStyle]?: ChartStyle[K] extends object ? Partial<ChartStyle[K]> : ChartStyle[K]
}
export type StyleOverride = PartialStyle & { ColorArray?: string[] }

/** Keys that an override replaces as a whole. */
const WHOLE = [
  'TooltipBGColor',
  'TooltipAlpha',
  'SelectRectBGColor',
  'UpBarColor',
  'DownBarColor',
  'UnchagneBarColor',
  'MaskBGColor',
  'DefaultTextColor',
  'DefaultTextFont',
  'TitleFont',
  'UpTextColor',
  'DownTextColor',
  'UnchagneTextColor',
  'CloseLineColor',
  'CloseLineAreaColor',
  'FrameBorderPen',
  'FrameSplitPen',
  'FrameDotSplitPen',
  'FrameSplitTextColor',
  'FrameSplitTextFont',
  'FrameTitleBGColor',
  'FrameTitleTextColor',
  'CorssCursorBGColor',
  'CorssCursorTextColor',
  'CorssCursorTextFont',
  'CorssCursorVPenColor',
  'CorssCursorHPenColor',
  'ColorArray',
  'FrameGapBgColor',
] as const

/** Groups whose members an override replaces one by one. */
const MEMBERS = {
  Minute: ['VolBarColor', 'PriceColor', 'AvPriceColor', 'AreaPriceColor', 'PositionColor'],
  Frame: ['XBottomOffset'],
  FrameLatestPrice: ['TextColor', 'UpBarColor', 'DownBarColor', 'UnchagneBarColor', 'BGAlpha'],
  TooltipPaint: ['BGColor', 'BorderColor', 'TitleColor', 'TitleFont'],
  MinuteInfo: ['TextColor', 'Font', 'PointColor', 'LineColor', 'TextBGColor'],
  Title: ['TradeIndexColor', 'ColorIndexColor'],
  KLine: ['MaxMin', 'Info', 'NumIcon', 'TradeIcon'],
  Index: ['LineColor', 'NotSupport'],
  GlobalForeign: ['Color'],
  MultiTick: ['Color'],
  HSG: ['Color'],
} as const

type Fields = Record<string, unknown>

function copyTruthy(target: Fields, source: Fields, keys: readonly string[]) {
  for (const key of keys) if (source[key]) target[key] = source[key]
}

/** The look that all charts of a page share. Painters read it again after `ReloadResource`. */
class StyleResource {
  readonly defaultFamily = FONT_FAMILY
  ColorArray?: string[]
  private colors: ColorLookup = () => ''

  constructor() {
    this.UpdateStyle()
  }

  /** Where the skin's colours come from. */
  SetColorLookup(colors: ColorLookup): void {
    this.colors = colors
    this.UpdateStyle()
  }

  /** A colour that a screen names itself. */
  ColorOf(variable: string): string {
    return this.colors(variable)
  }

  /** Reads every colour and the pixel ratio anew; overrides are gone afterwards. */
  UpdateStyle(): void {
    Object.assign(this, defaultStyle(this.colors, GetDevicePixelRatio()))
  }

  /** Takes the values that are neither empty nor 0. */
  SetStyle(override: StyleOverride): void {
    const own = this as unknown as Fields
    const given = override as Fields
    copyTruthy(own, given, WHOLE)
    for (const [group, members] of Object.entries(MEMBERS)) {
      if (given[group]) copyTruthy(own[group] as Fields, given[group] as Fields, members)
    }
    if (override.DrawPicture) {
      const { LineColor, PointColor } = override.DrawPicture
      own.DrawPicture = { LineColor, PointColor }
    }
  }
}

export const ChartStyleResource = new StyleResource() as StyleResource & ChartStyle
