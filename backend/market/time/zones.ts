/** Minutes east of UTC, and whether summer moves the clock. */
interface Zone {
  offset: number
  summer?: 'america' | 'europe'
}

const china: Zone = { offset: 480 }
const newYork: Zone = { offset: -300, summer: 'america' }
const frankfurt: Zone = { offset: 60, summer: 'europe' }

const zones: [RegExp, Zone][] = [
  [/^(XNAS|XASE|XNYS|GL-AMER|GL-GSPTSE)$/, newYork],
  [/^(GL-SAPI|GL-LEUM)$/, { offset: -180 }],
  [/^GL-(LDUN)$/, { offset: 0, summer: 'europe' }],
  [/^GL-(GDAXI|AEX|ATX|BFX|FCHI|OMXSPI|MIB|SSMI|IBEX)$/, frankfurt],
  [/^GL-RUSA$/, { offset: 180 }],
  [/^GL-(N225|TOPIX|KS11)$/, { offset: 540 }],
  [/^GL-AUST$/, { offset: 600 }],
  [/^GL-NZLD$/, { offset: 720 }],
  [/^GL-(THLD|INDO)$/, { offset: 420 }],
  [/^GL-MUBA$/, { offset: 330 }],
]

/** Summer time from a Sunday in March to one in autumn, by month and day. */
function isSummer(kind: Zone['summer'], date: number): boolean {
  if (!kind) return false
  const year = Math.floor(date / 10_000)
  const lastSunday = (month: number) => 31 - new Date(Date.UTC(year, month, 31)).getUTCDay()
  const firstSunday = (month: number) =>
    1 + ((7 - new Date(Date.UTC(year, month, 1)).getUTCDay()) % 7)
  const [from, to] =
    kind === 'america'
      ? [300 + firstSunday(2) + 7, 1100 + firstSunday(10)]
      : [300 + lastSunday(2), 1000 + lastSunday(9)]
  const day = date % 10_000
  return day >= from && day < to
}

const found = new Map<string, Zone>()

/** A market's minutes east of UTC on a date. */
export function zoneOffset(market: string, date: number): number {
  let zone = found.get(market)
  if (!zone) {
    zone = zones.find(([pattern]) => pattern.test(market))?.[1] ?? china
    found.set(market, zone)
  }
  return zone.offset + (isSummer(zone.summer, date) ? 60 : 0)
}
