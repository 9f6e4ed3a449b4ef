/** The icon set: one path a symbol, on a grid of 16 by 16. Lines are drawn, unless `filled` says otherwise. */
export const symbols = {
  add: 'M8 3v10M3 8h10',
  arrowDown: 'M3.5 6 8 10.5 12.5 6',
  arrowLeft: 'M10 3.5 5.5 8l4.5 4.5',
  arrowRight: 'M6 3.5 10.5 8 6 12.5',
  arrowUp: 'M3.5 10 8 5.5l4.5 4.5',
  check: 'm3 8.5 3.5 3.5L13 4.5',
  close: 'm4 4 8 8M12 4l-8 8',
  download: 'M8 2.5V10M4.5 7 8 10.5 11.5 7M3 13.5h10',
  fold: 'M6 4 2.5 8 6 12M10 4l3.5 4-3.5 4',
  help: 'M8 1.8a6.2 6.2 0 1 1 0 12.4A6.2 6.2 0 0 1 8 1.8M6 6.3C6 3.7 10 3.7 10 6.2 10 7.8 8 7.8 8 9.4M8 11v.9',
  lock: 'M3 7.3h10v6.4H3zM5.2 7.3V5a2.8 2.8 0 0 1 5.6 0v2.3M8 9.8v1.6',
  maximise: 'M3.5 3.5h9v9h-9z',
  minimise: 'M3.5 8h9',
  more: 'm3.5 4 4 4-4 4M8.5 4l4 4-4 4',
  noData: 'M2.5 9 4.5 3h7l2 6v4.5h-11zM2.5 9H6l.8 1.8h2.4L10 9h3.5',
  search: 'M7 2.5a4.5 4.5 0 1 1 0 9 4.5 4.5 0 0 1 0-9M10.3 10.3 13.5 13.5',
  sortDown: 'M8 3v10M4.5 9.5 8 13l3.5-3.5',
  sortUp: 'M8 13V3M4.5 6.5 8 3l3.5 3.5',
  triangleDown: 'M4 6h8l-4 5z',
  triangleRight: 'M6 4l5 4-5 4z',
  triangleUp: 'M4 10h8L8 5z',
}

export type IconName = keyof typeof symbols

export const filled: ReadonlySet<IconName> = new Set([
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

export function iconNamed(name: string): IconName {
  return name in symbols ? (name as IconName) : (aliases[name] ?? 'help')
}
