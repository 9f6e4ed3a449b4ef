import { SecurityFlag } from '@/dictionaries/identity/specialMarker'
import { readRows } from '../../draft'
import type { Family } from '../../family'
import { varietyOf } from './varieties'

/** Code, name, the future of its metal, its price as a part of the metal's, size of a lot, smallest change, lots of a day. */
const rows = readRows(`
  AU9999 黄金9999 AU 1 10 0.01 900000
  AU9995 黄金9995 AU 0.9996 1000 0.01 6000
  AU100G 黄金100克 AU 1.0008 100 0.01 8000
  AUTD 黄金T+D AU 0.9998 1000 0.01 40000
  MAUTD 迷你黄金T+D AU 1.0002 100 0.01 90000
  AG9999 白银9999 AG 1.002 15 1 6000
  AGTD 白银T+D AG 0.9995 1 1 600000
`)

/** Spot and deferred contracts of the gold exchange: the metal that the futures deliver, without their waiting. */
export const bullion: Family = {
  market: 'SHGE',
  type: 'FC.METAL',
  typeNames: { 'FC.METAL': '贵金属' },
  kind: 'preciousFuture',
  category: 610,
  members: (ground) =>
    rows.map(([code = '', name = '', letters = '', part, size, tick, volume]) => ({
      code,
      name,
      marker: SecurityFlag.NightTrading,
      // Silver changes by whole yuan, but terminals know decimals by type.
      traits: {
        multiplier: Number(size),
        decimals: 2,
        tick: Number(tick),
        volume: Number(volume),
      },
      pricing() {
        const { variety, lever } = varietyOf(letters, ground)
        return { lever, price: (minute) => variety.spot(minute) * Number(part) }
      },
    })),
}
