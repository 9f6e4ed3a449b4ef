/*
 * Builds the full table of default colours, fonts and lengths from a colour lookup and a pixel
 * ratio. Colours that several entries share are read from the skin once and then reused, so those
 * entries agree. Each call makes new groups, so the caller may change members of the result
 * without touching what a later call returns. The type of the result is derived from the table
 * itself.
 */
import { infoIcons, numberIcons, tradeIcons, trainingIcons } from './icons'

/** Gives the value of a style variable of the skin, "" for one that the skin lacks. */
export type ColorLookup = (variable: string) => string

/**
 * Follows the size in a canvas font string, in order of preference. CSS accepts names with spaces
 * without quotes as long as commas part them.
 */
export const FONT_FAMILY = 'Helvetica Neue,PingFangSC-Regular,Arial,Microsoft YaHei'

/**
 * Given out in two forms: as a plain number that ignores the ratio, and inside a font that follows
 * it. At ratio 2 these are 14 and "28px ...".
 */
const DEFAULT_TEXT_SIZE = 14

/** The look of every chart: colours from the skin, fonts and lengths in canvas pixels. */
export function defaultStyle(skin: ColorLookup, ratio: number) {
  // The size is in CSS pixels and is scaled here, so font(12) at ratio 2 starts with "24px".
  const font = (size: number) => `${size * ratio}px ${FONT_FAMILY}`
  // The variables are numbered from 1: prefix "--quote-chart-index-MA", suffix "-color" and count
  // 8 read "--quote-chart-index-MA1-color" up to "--quote-chart-index-MA8-color". One that the
  // skin lacks stays in the list as "", so the others keep their positions.
  const colors = (prefix: string, suffix: string, count: number) =>
    Array.from({ length: count }, (_, i) => skin(`${prefix}${i + 1}${suffix}`))

  const up = skin('--common-stock-up-color')
  const down = skin('--common-stock-down-color')
  const text = skin('--chart-default-text-color')
  const split = skin('--quote-chart-frame-split-line')
  const titleBackground = skin('--chart-title-bg-color')
  const mainLine = skin('--chart-trend-mainLine-color')
  const cursorLine = skin('--chart-cursor-line-color')
  // The cast holds because the count is 3; change both together. GlobalForeign and MultiTick both
  // take their colours from here.
  const lines = colors('--quote-chart-line-color-', '', 3) as [string, string, string]

  // The style resource copies these keys onto itself, which is why reading the defaults again
  // wipes out overrides. An override reaches only the keys that the resource lists or handles by
  // name, so a new key here also needs an entry there if pages are to change it.
  return {
    TooltipBGColor: skin('--chart-kline-tooltip-bg-color'),
    TooltipAlpha: 0.92,
    SelectRectBGColor: 'rgba(1,130,212,0.06)',

    UpBarColor: up,
    DownBarColor: down,
    UnchagneBarColor: skin('--common-stock-flat-color'),
    UpTextColor: up,
    DownTextColor: down,
    UnchagneTextColor: skin('--chart-unchangebar-color'),
    BondBarColor: skin('--common-text-number-color'),
    MaskBGColor: skin('--chart-mask-bg-color'),

    DefaultTextColor: text,
    DeaultTextFontSize: DEFAULT_TEXT_SIZE,
    DefaultTextFont: font(DEFAULT_TEXT_SIZE),
    TitleFont: font(12),
    IndexTitleBGColor: titleBackground,

    // The main line's colour is also that of the first average, which runs beside it.
    CloseLineColor: text,
    /** Gradient, top to bottom. */
    CloseLineAreaColor: ['rgba(0,191,255,0.8)', 'rgba(0,191,255,0.2)'],

    FrameBorderPen: split,
    FrameSplitPen: split,
    FrameDotSplitPen: split,
    FrameSplitTextColor: skin('--chart-split-text-color'),
    FrameSplitTextFont: font(12),
    FrameTitleBGColor: titleBackground,
    FrameTitleTextColor: skin('--chart-title-text-color'),
    FrameSelectBarColor: skin('--chart-frame-selectedbar-color'),
    FrameGapBgColor: skin('--chart-gap-bg-color'),
    FrameMargin: 4,
    FrameLeftMargin: 2,
    FrameRightMargin: 2,

    trendDelayButtonTextColor: skin('--chart-trend-delay-text-color'),
    trendDelayBgColor: skin('--chart-trend-delay-bg-color'),

    CorssCursorBGColor: skin('--chart-cursor-bg-color'),
    CorssCursorTextColor: skin('--chart-cursor-text-color'),
    CorssCursorTextFont: font(14),
    CorssCursorHPenColor: cursorLine,
    CorssCursorVPenColor: cursorLine,

    Domain: '',
    CacheDomain: '',
    PyIndexDomain: '',

    Minute: {
      VolBarColor: 'rgb(238,127,9)',
      PriceColor: mainLine,
      AreaPriceColor: 'rgba(50,171,205,0.1)',
      AvPriceColor: skin('--chart-title-text-avg-color'),
      BeforeBGColor: skin('--chart-callAuction-bg-color'),
      PositionColor: skin('--quote-chart-index-MA8-color'),
    },
    Title: { TradeIndexColor: 'rgb(105,105,105)', ColorIndexColor: 'rgb(112,128,144)' },
    SpreadAnalysis: {
      UpAreaColor: skin('--priceAnalysis-rise-area-color'),
      DownAreaColor: skin('--priceAnalysis-down-area-color'),
    },
    Frame: { XBottomOffset: 4 * ratio },
    FrameLatestPrice: {
      TextColor: 'rgb(255,255,255)',
      UpBarColor: 'rgb(238,21,21)',
      DownBarColor: 'rgb(25,158,0)',
      UnchagneBarColor: 'rgb(0,0,0)',
      BGAlpha: 0.6,
    },
    OverlayFrame: {
      BolderPen: 'rgb(190,190,190)',
      TitleColor: 'rgb(105,105,105)',
      TitleFont: font(11),
    },
    KLine: {
      MaxMin: { Font: font(12), Color: text as string | undefined },
      Info: infoIcons(),
      NumIcon: numberIcons(),
      TradeIcon: tradeIcons(),
    },
    Index: {
      LineColor: colors('--quote-chart-index-MA', '-color', 8),
      NotSupport: { Font: `14px ${FONT_FAMILY}`, TextColor: 'rgb(52,52,52)' },
    },
    GlobalForeign: {
      Color: { buyPrice: lines[0], sellPrice: lines[1], middlePrice: lines[2] },
    },
    MultiTick: { Color: { 0: lines[0], 1: lines[1], 2: lines[2] } as Record<number, string> },
    HSG: {
      Color: {
        all: skin('--hsg-line1-color'),
        one: skin('--hsg-line2-color'),
        two: skin('--hsg-line3-color'),
      },
    },
    OverlaySymbol: { Random: 0, Color: colors('--quote-chart-index-MA', '-color', 8) },
    OverlayChart: { Color: colors('--quote-chart-overlay-line-color', '', 4) },
    DrawPicture: { LineColor: ['rgb(30,144,255)'], PointColor: ['rgb(105,105,105)'] } as {
      /**
       * Both members are optional because an override replaces this group as a whole and may name
       * just one of them. Readers have to expect undefined.
       */
      LineColor?: string[]
      PointColor?: string[]
    },
    KLineTrain: trainingIcons(),
    TooltipPaint: {
      BGColor: 'rgba(250,250,250,0.8)',
      BorderColor: 'rgb(120,120,120)',
      TitleColor: 'rgb(120,120,120)',
      TitleFont: font(13),
    },
    Barrage: { Font: font(16), Height: 20, Color: 'RGB(109,109,109)' },
    MinuteInfo: {
      TextColor: 'rgb(84,143,255)',
      Font: font(14),
      PointColor: 'rgb(38,113,254)',
      LineColor: 'rgb(120,167,255)',
      TextBGColor: 'rgba(255,255,255,0.8)',
    },
  }
}

/**
 * Derived from the function, so a key added or renamed above changes the type of the shared style
 * and of its overrides as well.
 */
export type ChartStyle = ReturnType<typeof defaultStyle>
