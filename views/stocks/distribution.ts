import type { MarketSelectEntry } from '@/dictionaries/codes/indexCharts'

/** How many shares have moved by a whole number of per cent. */
export interface ChangeGroup {
  chg_level: number
  member_count: number
}

/** The caption of a bar, and the lowest level that it takes. From the largest rise down. */
type Bucket = [caption: string, from: number]

const middle: Bucket[] = [
  ['7~9', 8],
  ['4~7', 5],
  ['2~4', 3],
  ['0~2', 1],
  ['0', 0],
  ['-2~0', -2],
  ['-4~-2', -4],
  ['-7~-4', -7],
]
const limited: Bucket[] = [['≥9', 10], ...middle, ['-9~-7', -9], ['≤-9', -Infinity]]
/** For markets without price limits. */
const wide: Bucket[] = [
  ['>20', 20],
  ['10~20', 11],
  ...middle,
  ['-9~-7', -10],
  ['-20~-10', -19],
  ['<-20', -Infinity],
]

const sum = (groups: readonly ChangeGroup[]) =>
  groups.reduce((total, { member_count }) => total + member_count, 0)

export function distributionOf(
  groups: readonly ChangeGroup[],
  market: MarketSelectEntry['value']['type'],
) {
  const buckets = market === 'hs' ? limited : wide
  const bucketOf = ({ chg_level }: ChangeGroup) => buckets.find(([, from]) => chg_level >= from)

  const up = sum(groups.filter(({ chg_level }) => chg_level > 0))
  const down = sum(groups.filter(({ chg_level }) => chg_level < 0))
  const flat = groups.findLast(({ chg_level }) => chg_level === 0)?.member_count ?? 0
  const ratio = (count: number) => count && Math.round((100 * count) / (up + down + flat))

  const bars = buckets.map((bucket) => {
    const [caption, from] = bucket
    const count = from ? sum(groups.filter((group) => bucketOf(group) === bucket)) : flat
    return { caption, count, direction: Math.sign(from) }
  })
  return { bars, up, down, upRatio: ratio(up), downRatio: ratio(down) }
}
