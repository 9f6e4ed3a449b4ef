/** The icon set: one path a symbol, on a grid of 16 by 16. Lines are drawn, unless `filled` says otherwise. */
export const symbols = {
  add: 'M8 3v10M3 8h10',
  analysis: 'M2.5 2.5v11h11M4.8 10.5l2.7-3.2 2 1.7 3.5-4.5',
  arrowDown: 'M3.5 6 8 10.5 12.5 6',
  arrowLeft: 'M10 3.5 5.5 8l4.5 4.5',
  arrowRight: 'M6 3.5 10.5 8 6 12.5',
  arrowUp: 'M3.5 10 8 5.5l4.5 4.5',
  back: 'M13.5 8h-11M6.5 4l-4 4 4 4',
  bell: 'M4 11.5V7a4 4 0 0 1 8 0v4.5M2.5 11.5h11M6.8 13.8h2.4',
  bond: 'M3.5 2.5h9v11h-9zM6 5.5h4M6 8h4M6 10.5h2',
  chat: 'M2.5 3h11v8H8l-3 2.7V11H2.5z',
  check: 'm3 8.5 3.5 3.5L13 4.5',
  close: 'm4 4 8 8M12 4l-8 8',
  currency: 'M4.3 2.8 8 7.8l3.7-5M8 7.8v5.7M5 8.2h6M5 10.8h6',
  download: 'M8 2.5V10M4.5 7 8 10.5 11.5 7M3 13.5h10',
  drawAngle: 'M2 13 8 3l6 10M8 6.5v1M8 10v1M8 13v.5',
  drawArc: 'M2.5 12a5.5 7.5 0 0 1 11 0',
  drawArrowDown: 'M8 14 3.5 8.5H6V2.5h4v6h2.5z',
  drawArrowUp: 'M8 2l4.5 5.5H10v6H6v-6H3.5z',
  drawChannel: 'M2 7l10-5M4 14l10-5M3 10.5l2-1M7 8.5l2-1M11 6.5l2-1',
  drawCircle: 'M8 2.5a5.5 5.5 0 1 1 0 11 5.5 5.5 0 0 1 0-11',
  drawCycles: 'M2 3v10M4.3 3v10M8 3v10M14 3v10',
  drawDelete: 'M2.5 4.5h11M6 4.5v-2h4v2M4 4.5l.6 9h6.8l.6-9M6.8 7v4M9.2 7v4',
  drawEighths: 'M2.5 2.5h11M2.5 5.3h11M2.5 8h11M2.5 10.7h11M2.5 13.5h11',
  drawFan: 'M2.5 13.5 5.5 2.5M2.5 13.5l10-10M2.5 13.5l11-3M2.5 13.5l6.5-11M2.5 13.5l11-6.5',
  drawGoldenSection: 'M2.5 2.5h11M2.5 6.7h11M2.5 9.3h11M2.5 13.5h11',
  drawHorizontal: 'M1.5 8h5M9.5 8h5M6.5 6.5h3v3h-3z',
  drawParallelogram: 'M5 4h9.5L11 12H1.5z',
  drawParallels: 'M2 9.5l9-7M5 13.5l9-7',
  drawPercentages: 'M2.5 2h11M2.5 14h11M10.5 5l-5 6M5.5 5.2v.8M10.5 10v.8',
  drawPriceChannel: 'M2 7l10-5M3 10.5l10-5M4 14l10-5',
  drawRay: 'M4.5 11.5 14 2M2 11.5h2.5V14H2z',
  drawRectangle: 'M2.5 4h11v8h-11z',
  drawSegment: 'M4.5 11.5l7-7M2 11.5h2.5V14H2zM11.5 2H14v2.5h-2.5z',
  drawSpeedLines: 'M13.5 2.5l-11 11 11-7.3M2.5 13.5l11-3.7M13.5 2.5v11',
  drawText: 'M3.5 5V3h9v2M8 3v10M6 13h4',
  drawTrendLine: 'M1.5 14.5l13-13M4.5 9.5l2 2M9.5 4.5l2 2',
  drawTriangle: 'M8 3l6 10H2z',
  drawWave: 'M1.5 13 4.8 3 8 11l3.2-8 3.3 10',
  editMenu: 'M2.5 3.5h11M2.5 8h4.5M2.5 12.5H6M8.5 13.2l.5-2.4 4-4 1.9 1.9-4 4z',
  eye: 'M1.5 8S4 3.7 8 3.7 14.5 8 14.5 8 12 12.3 8 12.3 1.5 8 1.5 8M8 6a2 2 0 1 1 0 4 2 2 0 0 1 0-4',
  eyeClosed: 'M1.8 6.2C3 8 5 9.6 8 9.6s5-1.6 6.2-3.4M8 9.6V12M4.3 8.6 3 10.7M11.7 8.6l1.3 2.1',
  feedback: 'M13 8.8v4.7H2.8V3.2h4.9M6.8 9.4l.4-2.2 5.3-5.3 1.8 1.8L9 9z',
  file: 'M3.5 2h6l3 3v9h-9zM9.5 2v3h3M6 8.5h4M6 11h4',
  fold: 'M6 4 2.5 8 6 12M10 4l3.5 4-3.5 4',
  help: 'M8 1.8a6.2 6.2 0 1 1 0 12.4A6.2 6.2 0 0 1 8 1.8M6 6.3C6 3.7 10 3.7 10 6.2 10 7.8 8 7.8 8 9.4M8 11v.9',
  home: 'M2.3 7.8 8 2.8l5.7 5M4 6.5v7h8v-7M6.8 13.5V9.8h2.4v3.7',
  list: 'M2.8 4.5h10.4M2.8 8h10.4M2.8 11.5h10.4',
  lock: 'M3 7.3h10v6.4H3zM5.2 7.3V5a2.8 2.8 0 0 1 5.6 0v2.3M8 9.8v1.6',
  mail: 'M2 3.8h12v8.4H2zM2 4.3l6 4.5 6-4.5',
  maximise: 'M3.5 3.5h9v9h-9z',
  minimise: 'M3.5 8h9',
  more: 'm3.5 4 4 4-4 4M8.5 4l4 4-4 4',
  noData: 'M2.5 9 4.5 3h7l2 6v4.5h-11zM2.5 9H6l.8 1.8h2.4L10 9h3.5',
  phone:
    'M5.3 2.3 3.2 2.6c-1 4.7 4.6 11.2 9.8 10.8l.6-2.2-2.9-1.9-1.5 1.2C7.7 9.7 6.5 8.4 5.8 6.7l1.2-1.3z',
  pinned: 'M5.5 2.5h5M6.3 2.5v4L4 9.5h8l-2.3-3v-4M8 9.5V14',
  quotes: 'M4.8 2.5v2M4.8 10.5v3M3 4.5h3.6v6H3zM11.2 2.5v3.3M11.2 11v2.5M9.4 5.8H13V11H9.4z',
  refresh: 'M13 9a5.1 5.1 0 1 1-1-4.2M12.6 2.2v3h-3',
  screens: 'M2.5 3h11v10h-11zM8 3v10M2.5 8H8',
  search: 'M7 2.5a4.5 4.5 0 1 1 0 9 4.5 4.5 0 0 1 0-9M10.3 10.3 13.5 13.5',
  settings:
    'M8 5.8a2.2 2.2 0 1 1 0 4.4 2.2 2.2 0 0 1 0-4.4M6.9 1.8h2.2l.4 1.8 1.3.7 1.7-.6 1.1 1.9-1.3 1.2v1.5l1.3 1.2-1.1 1.9-1.7-.6-1.3.7-.4 1.8H6.9l-.4-1.8-1.3-.7-1.7.6-1.1-1.9 1.3-1.2V6.8L2.4 5.6l1.1-1.9 1.7.6 1.3-.7z',
  share: 'M8 9.5V2.3M5.2 5 8 2.2 10.8 5M5 7H3v6.5h10V7h-2',
  signOut: 'M9 2.8H3v10.4h6M6.8 8h7M11 5.2 13.8 8 11 10.8',
  skin: 'M5.6 2.7 2 4.7l1.2 2.9 1.6-.7v6.4h6.4V6.9l1.6.7L14 4.7l-3.6-2a2.4 2.4 0 0 1-4.8 0',
  sortDown: 'M8 3v10M4.5 9.5 8 13l3.5-3.5',
  sortUp: 'M8 13V3M4.5 6.5 8 3l3.5 3.5',
  star: 'm8 2.2 1.8 3.7 4 .5-3 2.8.8 4L8 11.2l-3.6 2 .8-4-3-2.8 4-.5z',
  starred: 'm8 2.2 1.8 3.7 4 .5-3 2.8.8 4L8 11.2l-3.6 2 .8-4-3-2.8 4-.5z',
  tools:
    'M13.2 5a3.2 3.2 0 0 1-4.4 3.6l-4.4 4.5a1.1 1.1 0 0 1-1.6-1.6l4.5-4.4A3.2 3.2 0 0 1 10.9 2.8L9.3 4.5l.4 1.8 1.8.4z',
  triangleDown: 'M4 6h8l-4 5z',
  triangleRight: 'M6 4l5 4-5 4z',
  triangleUp: 'M4 10h8L8 5z',
  unpinned: 'm10 2.5 3.5 3.5M10.6 3.1 7.8 5.9l-3.8.5L9.6 12l.5-3.8 2.8-2.8M6.8 9.2 3 13',
}

/**
 * Taken from the keys of the table, so a new path brings its name along, and a removed one turns
 * its uses in `filled`, in the aliases and in typed callers into type errors. That holds only
 * while compiling: a name that arrives as plain text in data has to go through `iconNamed` first.
 */
export type IconName = keyof typeof symbols

/**
 * `Icon` asks this set how to paint. A member is filled with the text's colour and gets no stroke;
 * any other symbol gets a stroke 1.3 units wide and no fill. "star" and "starred" have the very
 * same path, so membership here is all that tells them apart. A solid symbol that is not entered
 * still appears, but merely as an outline.
 */
export const filled: ReadonlySet<IconName> = new Set([
  'starred',
  'triangleDown',
  'triangleRight',
  'triangleUp',
])

/** Names under which callers' data knows some symbols. */
const aliases: Record<string, IconName> = {
  iconsuo: 'lock',
  iconzanwushuju: 'noData',
  'icona-0002': 'noData',
}

/**
 * Finds the symbol for a name that comes as plain text. The table's own names go first, then the
 * aliases, and what neither knows becomes "help", so an unfamiliar name still shows something. For
 * example, "lock" stays "lock", "iconsuo" is no key of the table and becomes "lock" through its
 * alias, and "abc" ends as "help".
 */
export function iconNamed(name: string): IconName {
  // The cast is needed because `in` does not narrow a string to the table's keys. Since the table
  // is asked first, a symbol added under a name that is also an alias would take over from that
  // alias without any warning.
  return name in symbols ? (name as IconName) : (aliases[name] ?? 'help')
}
