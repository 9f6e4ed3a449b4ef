/** Glyphs of the application's icon font that mark events on a chart. */

const FAMILY = 'vyr-iconfont'
/**
 * One UTF-16 unit is enough for the codes used here, which lie in Unicode's private use area and
 * therefore show a picture only in the icon font. A code above 0xffff would be cut to its low 16
 * bits.
 */
const glyph = (code: number) => String.fromCharCode(code)

/**
 * Both characters share one family and one colour; only the code differs between the two screen
 * layouts.
 */
const icon = (code: number, landscapeCode: number, color: string) => ({
  Family: FAMILY,
  Text: glyph(code),
  HScreenText: glyph(landscapeCode),
  Color: color,
})

/** The addresses are for a host that hands in a way to send requests. */
export const infoIcons = () => ({
  Investor: { ApiUrl: '/API/NewsInteract', IconFont: icon(0xe631, 0xe684, '#1c65db') },
  Announcement: {
    ApiUrl: '/API/ReportList',
    IconFont: icon(0xe633, 0xe685, '#f5a521'),
    IconFont2: icon(0xe634, 0xe686, '#ed7520'),
  },
  Pforecast: { ApiUrl: '', IconFont: icon(0xe62e, 0xe687, '#986cad') },
  Research: { ApiUrl: '', IconFont: icon(0xe632, 0xe688, '#19b1b7') },
  BlockTrading: { ApiUrl: '', IconFont: icon(0xe630, 0xe689, '#f39f7c') },
  TradeDetail: { ApiUrl: '/API/StockHistoryDay', IconFont: icon(0xe62f, 0xe68a, '#b22626') },
  IconLibrary: {
    Family: FAMILY,
    Icon: [
      icon(0xe630, 0xe689, '#f39f7c'),
      icon(0xe632, 0xe688, '#19b1b7'),
      icon(0xe62f, 0xe68a, '#b22626'),
      icon(0xe634, 0xe686, '#ed7520'),
    ],
  },
})

/**
 * The codes do not run in sequence, so the order of this list matters: index 0 of Text is 0xe649
 * and index 1 is 0xe63b.
 */
const NUMBER_CODES = [
  0xe649, 0xe63b, 0xe640, 0xe63d, 0xe63f, 0xe645, 0xe641, 0xe647, 0xe648, 0xe646, 0xe636, 0xe635,
  0xe637, 0xe638, 0xe639, 0xe63a, 0xe63c, 0xe63e, 0xe642, 0xe644, 0xe643,
]

/**
 * `map` also passes the index, which glyph ignores. String.fromCharCode handed over directly would
 * turn the index into a second character.
 */
export const numberIcons = () => ({
  Color: 'rgb(251,80,80)',
  Family: FAMILY,
  Text: NUMBER_CODES.map(glyph),
})

export const tradeIcons = () => ({
  Family: FAMILY,
  Buy: { Color: 'rgb(255,15,4)', Text: glyph(0xe683), HScreenText: glyph(0xe682) },
  Sell: { Color: 'rgb(64,122,22)', Text: glyph(0xe681), HScreenText: glyph(0xe680) },
})

/**
 * The size in Font is fixed, since no pixel ratio reaches this function.
 */
export const trainingIcons = () => ({
  Font: 'bold 14px arial',
  LastDataIcon: { Color: 'rgb(0,0,205)', Text: '⬇' },
  BuyIcon: { Color: 'rgb(0,205,102 )', Text: 'B' },
  SellIcon: { Color: 'rgb(255,127,36 )', Text: 'S' },
  IconFont: {
    Family: FAMILY,
    Buy: { Text: glyph(0xe64a), HScreenText: glyph(0xe68a), Color: 'rgb(255,140,0)' },
    Sell: { Text: glyph(0xe64b), HScreenText: glyph(0xe68a), Color: 'rgb(6,79,18)' },
    Last: { Text: glyph(0xe681), HScreenText: glyph(0xe68a), Color: 'rgb(55,0,255)' },
  },
})
