import { wobble } from '../../../models/walk'
import { hash, hashText } from '../../../random'
import { readRows } from '../../draft'
import type { Family, Ground, Member } from '../../family'

/** Name, the code of its turnover and that of its quota, and what it trades on a usual day in units of 100 million. */
const directions = [
  {
    markets: ['XHKG-NOTU', 'ML2HK'],
    kind: 'northbound',
    quota: 520e8,
    channels: readRows('沪股通 HGT SH2HK 1100 \n 深股通 SGT SZ2HK 1250'),
  },
  {
    markets: ['XHKG-SOTU', 'HK2ML'],
    kind: 'southbound',
    quota: 420e8,
    channels: readRows('港股通沪 GGTSH HK2SH 760 \n 港股通深 GGTSZ HK2SZ 520'),
  },
] as const

/** The exchange keeps this channel's balance to itself, and sends the largest number that it has. */
const UNDISCLOSED = 'SZ2HK'
const AMPLE = 2 ** 63
const [QUOTA_LEFT, QUOTA_AMPLE] = [2, 3]

/** Orders that wait take quota too: this share of the turnover. */
const WAITING = 0.002

const MILLION = 1e6

/** Millions traded between two turns, and the size of a turn: together they never outrun the turnover. */
const waves = [
  [30_000, 1500],
  [5000, 250],
  [600, 22],
] as const

/** How much more was bought than sold, once so much has been traded. */
function netBuy(seed: number, traded: number): number {
  let net = 0
  for (const [period, size] of waves)
    net += size * (wobble(seed, traded / MILLION, period) - wobble(seed, 0, period))
  return Math.round(net * MILLION)
}

/** Each channel has two records: what was bought and sold, and what is left of its quota. */
const flowFamilies = directions.flatMap(({ markets, kind, quota, channels }) =>
  markets.map((market, isQuota): Family => {
    function memberOf(code: string, ground: Ground): Member | undefined {
      const [name, , , usual] = channels.find((row) => row[1 + isQuota] === code) ?? []
      if (!name) return undefined
      // The channels of a direction are busy on the same days.
      const tradesAs = markets[0]
      const isAmple = code === UNDISCLOSED

      function tallies(traded: number, dayIndex: number): [number, number] {
        const net = netBuy(hash(ground.seed, hashText(name!), dayIndex), traded)
        if (isQuota) return [isAmple ? AMPLE : quota - net - Math.round(traded * WAITING), quota]
        const bought = Math.round((traded + net) / 2)
        return [bought, bought - net]
      }
      const fields = isQuota ? { amount_status: isAmple ? QUOTA_AMPLE : QUOTA_LEFT } : undefined
      return {
        code,
        name,
        tradesAs,
        traits: { volume: Number(usual) * 1e8 },
        pricing: () => ({ price: () => 1, tallies, fields }),
      }
    }
    return { market, type: 'MRI', kind, category: 309, memberOf }
  }),
)

/** The shares of Hong Kong that the mainland may buy: nearly those of its main index. */
const southboundIndex: Family = {
  market: 'CSI',
  type: 'MRI.HK',
  kind: 'hongKongIndex',
  category: 301,
  memberOf(code, { priceOf, walks }) {
    if (code !== 'H50069') return undefined
    const [level, own] = [priceOf('HSI.XHKG-I'), walks(code, 0.002, 60)]
    const price = (minute: number) => (level(minute) / 6.4) * (1 + own(minute))
    return { code, name: '港股通', base: 4000, pricing: () => ({ price }) }
  },
}

export const connectFamilies = [...flowFamilies, southboundIndex]
