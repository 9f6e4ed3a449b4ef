import { SecurityFlag } from '@/dictionaries/identity/specialMarker'
import { readRows } from '../../draft'
import type { Family } from '../../family'
import { varietyOf } from './varieties'

/** Code, name, the future of its metal, its price as a part of the metal's, size of a lot, decimals, lots of a day. */
const rows = readRows(`
  AU9999 黄金9999 AU 1 10 2 900000
  AU9995 黄金9995 AU 0.9996 1000 2 6000
  AU100G 黄金100克 AU 1.0008 100 2 8000
  AUTD 黄金T+D AU 0.9998 1000 2 40000
  MAUTD 迷你黄金T+D AU 1.0002 100 2 90000
  AG9999 白银9999 AG 1.002 15 0 6000
  AGTD 白银T+D AG 0.9995 1 0 600000
`)

/** Spot and deferred contracts of the gold exchange: the metal that the futures deliver, without their waiting. */
export const bullion: Family = {
  market: 'SHGE',
  type: 'FC.METAL',
  typeNames: { 'FC.METAL': '贵金属' },
  kind: 'preciousFuture',
  category: 610,
  members: (ground) =>
    rows.map(([code = '', name = '', letters = '', part, size, decimals, volume]) => ({
      code,
      name,
      marker: SecurityFlag.NightTrading,
      traits: { multiplier: Number(size), decimals: Number(decimals), volume: Number(volume) },
      pricing() {
        const { variety, lever } = varietyOf(letters, ground)
        return { lever, price: (minute) => variety.spot(minute) * Number(part) }
      },
    })),
}
