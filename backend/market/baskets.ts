/*
 * Answers which shares stand behind an index, for whoever sums up or counts its members. The table
 * of baskets is asked first, then the plates of Hong Kong indexes, and last the parts an index
 * carries itself. The result is remembered for each index object, so the search and the sorting
 * happen once.
 */
import { hkIndexPlateId } from '@/dictionaries/codes/plates'
import { keyOf, type Security } from './security'
import type { Universe } from './universe'
import { isLatecomer } from './universe/newShares'
import { plates } from './universe/plateTree'
import { industries } from './universe/sectors'

/** Which shares an index is made of: the largest ones of some markets, behind those of the index of greater companies. */
interface Basket {
  from: string[]
  /**
   * How many of the largest to skip. It has an effect only together with `count`.
   */
  behind?: number
  /**
   * Without it, the basket takes all shares of its markets.
   */
  count?: number
  /** The only industry of the shares. */
  industry?: string
}

const shanghai = ['XSHG.ESA.M', 'XSHG.KSH']
const shenzhen = ['XSHE.ESA.M', 'XSHE.ESA.SMSE', 'XSHE.ESA.GEM']
const both = [...shanghai, ...shenzhen]

/**
 * Baskets join by rank: 300 from the top, then `behind: 300, count: 500` for ranks 301 to 800,
 * then `behind: 800, count: 1000` for 801 to 1800. Changing one bound opens a gap or an overlap
 * with its neighbours.
 */
const baskets: Record<string, Basket> = {
  '000001.XSHG': { from: shanghai },
  '000002.XSHG': { from: shanghai },
  '000003.XSHG': { from: ['XSHG.ESB'] },
  '000007.XSHG': { from: shanghai, industry: '公用事业' },
  '000009.XSHG': { from: shanghai, behind: 180, count: 380 },
  '000010.XSHG': { from: shanghai, count: 180 },
  '000016.XSHG': { from: shanghai, count: 50 },
  '000300.XSHG': { from: both, count: 300 },
  '000688.XSHG': { from: ['XSHG.KSH'], count: 50 },
  '000852.XSHG': { from: both, behind: 800, count: 1000 },
  '000903.XSHG': { from: both, count: 100 },
  '000904.CSI': { from: both, behind: 100, count: 200 },
  '000905.XSHG': { from: both, behind: 300, count: 500 },
  '000906.XSHG': { from: both, count: 800 },
  '399001.XSHE': { from: shenzhen, count: 500 },
  '399005.XSHE': { from: ['XSHE.ESA.SMSE'], count: 100 },
  '399006.XSHE': { from: ['XSHE.ESA.GEM'], count: 100 },
  '399101.XSHE': { from: ['XSHE.ESA.SMSE'] },
  '399102.XSHE': { from: ['XSHE.ESA.GEM'] },
  '399106.XSHE': { from: shenzhen },
  '399107.XSHE': { from: shenzhen },
  '399108.XSHE': { from: ['XSHE.ESB'] },
  '399295.XSHE': { from: ['XSHE.ESA.GEM'], count: 30 },
  '399296.XSHE': { from: ['XSHE.ESA.GEM'], count: 60 },
  '399330.XSHE': { from: shenzhen, count: 100 },
  '399612.XSHE': { from: ['XSHE.ESA.SMSE', 'XSHE.ESA.GEM'], count: 100 },
  '399673.XSHE': { from: ['XSHE.ESA.GEM'], count: 50 },
  '899050.NEEQ': { from: ['NEEQ.LXJJ'], count: 50 },
  '989001.CNI': { from: both, count: 500 },
}

/** Finds the shares behind an index. */
export function createBaskets(universe: Universe) {
  /** Lists are not kept by key: a user's index keeps its key when it gets other members. */
  const memberLists = new WeakMap<Security, readonly Security[]>()

  function basketMembers({ from, behind = 0, count, industry }: Basket): readonly Security[] {
    const all = from
      .flatMap((code) => universe.ofMarket(code))
      .filter((share) => !industry || industries[share.industry] === industry)
    // Whole-market baskets leave here, latecomers included; only ranked ones go without them.
    if (!count) return all
    // Size is base times shares: 10 × 500 goes before 40 × 100. The sort works on a fresh array,
    // so the universe keeps its order.
    const bySize = all
      .filter((share) => !isLatecomer(share))
      .sort((a, b) => b.base * b.shares - a.base * a.shares)
    // With too few shares the list is just shorter: `count: 100` of 60 shares gives 60.
    return bySize.slice(behind, behind + count)
  }

  function findMembers(index: Security, key: string): readonly Security[] {
    const basket = baskets[key]
    if (basket) return basketMembers(basket)
    const plate = plates.find(({ id }) => id === hkIndexPlateId[key])
    // All shares are listed from the start.
    if (plate) return universe.listedSoFar.filter(plate.includes)
    // An index without parts has no members, which is an empty list and no error.
    return index.parts?.().map(({ member }) => member) ?? []
  }

  return function membersOf(index: Security): readonly Security[] {
    let members = memberLists.get(index)
    // An empty list is kept too, as an array is truthy. A kept list is not renewed for the same
    // object; new members need a new index object.
    if (!members) memberLists.set(index, (members = findMembers(index, keyOf(index))))
    return members
  }
}
