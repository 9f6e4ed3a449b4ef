import { DAY, wobble } from '../../../models/walk'
import { fraction, hash, hashText } from '../../../random'
import type { Mandate } from '../../../security'
import { dayOfDate, orNextOpen } from '../../../time/calendar'
import { readRows, splitCode } from '../../draft'
import type { Family, Ground, Member } from '../../family'
import { houseOf, openFundMake } from '../../funds'
import { plateFamilies, plateMarket } from '../../indices'

/** Key, name, index, and the points of it that make one yuan. */
const broadFunds = readRows(`
  510300.XSHG 沪深300ETF 000300.XSHG 987
  510050.XSHG 上证50ETF 000016.XSHG 979
  510500.XSHG 中证500ETF 000905.XSHG 997
  588000.XSHG 科创50ETF 000688.XSHG 947
  510003.XSHG 上证180ETF 000010.XSHG 1000
  159915.XSHE 创业板ETF 399006.XSHE 1003
  159919.XSHE 沪深300ETF深 000300.XSHG 970
  510210.XSHG 上证指数ETF 000001.XSHG 3950
  159903.XSHE 深成ETF 399001.XSHE 8100
  159845.XSHE 中证1000ETF 000852.XSHG 2450
`)

/** The industries and concepts, each with the key of its index. */
const themes = plateFamilies
  .filter(({ hotType }) => hotType === 'HY' || hotType === 'GN')
  .flatMap(({ names, first, step }) =>
    names.map((theme, index) => ({ theme, tracks: `${first + index * step}.${plateMarket}` })),
  )

type Tracking = Pick<Mandate, 'theme'> & { key: string; name: string; tracks: string }

const exchangeTraded: (Tracking & { points?: number })[] = [
  ...broadFunds.map(([key = '', name = '', tracks = '', points]) => ({
    key,
    name,
    tracks,
    points: Number(points),
  })),
  ...themes.map((sector, index) => ({
    ...sector,
    key: index % 2 ? `${159_000 + index * 6}.XSHE` : `${512_000 + index * 10}.XSHG`,
    name: `${sector.theme.slice(0, 5)}ETF`,
  })),
]

/** A tracker holds an index, and strays from it by hundredths of a per cent. */
function tracker(
  { key, name, tracks, theme }: Tracking,
  ground: Ground,
  { points, listed }: { points?: number; listed?: number } = {},
): Member {
  const { code, market } = splitCode(key)
  const usualPrice = points
    ? ground.find(tracks)!.base / points
    : 0.7 + fraction(ground.seed, hashText(key), 11) * 1.2
  return {
    code,
    market,
    name,
    listed,
    base: usualPrice,
    fund: { style: 'index', house: houseOf(code), tracks, theme },
    pricing() {
      const [level, mood] = [ground.priceOf(tracks), ground.walks(`premium ${key}`, 0.0004, 1)]
      const own = hash(ground.seed, hashText(key))
      // Now buyers are in a hurry, and now sellers.
      const premium = (minute: number) => mood(minute) + 0.0004 * wobble(own, minute, 17)
      const worth = (minute: number) => level(minute) * (1 + premium(minute))
      // What has no price on an exchange began at one yuan.
      const divisor = listed
        ? worth(listed * DAY + CLOSE)
        : (points ?? ground.find(tracks)!.base / usualPrice)
      return {
        holds: { index: tracks, points: divisor },
        price: (minute) => worth(minute) / divisor,
      }
    },
  }
}

const listedTrackers: Family = {
  market: 'XSHG',
  type: 'EM.ETF',
  kind: 'etf',
  category: 206,
  members: (ground) => exchangeTraded.map((fund) => tracker(fund, ground, fund)),
}

const CLOSE = 15 * 60

/** The youngest is a few weeks old. */
const YOUNGEST = 20

/** A sector's past is the sum of all its shares': with old feeders, a ranking of returns would take seconds. */
function beginningOf({ theme }: Tracking, code: string, { seed, date }: Ground): number {
  const chance = fraction(seed, Number(code), 155)
  const began = theme
    ? dayOfDate(20251103) + 7 * Math.floor(chance * 44)
    : dayOfDate((2009 + Math.floor(chance * 14)) * 10_000 + 315)
  return orNextOpen(Math.min(began, dayOfDate(date) - YOUNGEST))
}

/** Each exchange-traded fund has a feeder for those who buy off the exchange. */
const feeders: Family = {
  ...openFundMake,
  members: (ground) =>
    exchangeTraded.map((fund, index) => {
      const code = `00${6001 + index}`
      const name = houseOf(code) + fund.name.replace(/ETF(.*)/, 'ETF联接$1')
      return {
        ...tracker({ ...fund, key: `${code}.${openFundMake.market}`, name }, ground, {
          listed: beginningOf(fund, code, ground),
        }),
        gilCode: `${code}.OF`,
        traits: openFundMake.traits,
      }
    }),
}

/** Open-end funds that are also bought and redeemed through an exchange. */
export const exchangeOpenFunds: Family = {
  market: 'XSHG',
  type: 'EU',
  kind: 'fund',
  category: 204,
  members: (ground) =>
    themes.slice(0, 16).map((sector, index) => {
      const [code, market] =
        index % 2 ? [`${169_100 + index}`, 'XSHE'] : [`${519_000 + index}`, 'XSHG']
      const name = `${houseOf(code)}${sector.theme.slice(0, 4)}指数`
      return tracker({ ...sector, key: `${code}.${market}`, name }, ground)
    }),
}

export const trackerFamilies = [listedTrackers, feeders]
