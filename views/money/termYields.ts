/*
 * Loads the yields of bond groups by term, one row for each group. `loadTermRows` asks for the
 * block of each group at the same time, and `rowOf` turns the points of an answer into cells keyed
 * by term. Those keys have to match the keys of the tab's captions, or a column stays empty.
 */
import { chinese } from '@/app_shell/texts/chinese'
import { zuf } from '@/app_shell/zuf'
import type { SnapshotRecord } from '@/contract/security'
import { isFigure } from '@/dictionaries/market/values'
import { formatNumberTime } from '@/dictionaries/time/dates'
import { nameRefusal } from '@/market_data/requests/refused'

export interface TermTab {
  name: string
  /** By the keys of a row, in the order of the columns. */
  captions: Readonly<Record<string, string>>
  /** The block of each group of issuers. */
  groups: Readonly<Record<string, string>>
}

export const termTabs: TermTab[] = [
  {
    name: '长期期限结构',
    captions: chinese.bondTermLong,
    groups: {
      国债: 'TSY.SC.XBBD',
      国开行: 'CDB.SC.XBBD',
      农发行: 'ADBC.SC.XBBD',
      进出口行: 'EIBC.SC.XBBD',
      政府支持机构债: 'GSA.SC.XBBD',
      '政府支持机构债(减税)': 'GSATD.SC.XBBD',
      '有担保企业债(AAA+)': 'GCORPAAA+.SC.XBBD',
      '有担保企业债(AAA)': 'GCORPAAA.SC.XBBD',
      '无担保企业债(AAA)': 'NGCORPAAA.SC.XBBD',
    },
  },
  {
    name: '短期期限结构',
    captions: chinese.bondTermShort,
    groups: {
      央行票据: 'CBB.SC.XBBD',
      '中期票据(AAA+)': 'MTNAAA+.SC.XBBD',
      '中期票据(AAA)': 'MTNAAA.SC.XBBD',
      '中期票据(AAA-)': 'MTNAAA-.SC.XBBD',
      '短期融资券(AAA+)': 'CPAAA+.SC.XBBD',
      '短期融资券(AAA)': 'CPAAA.SC.XBBD',
      '短期融资券(AAA-)': 'CPAAA-.SC.XBBD',
    },
  },
]

/**
 * Has `prod_name`, perhaps `market_date`, and a key such as `term10Y` for each term with a figure.
 */
export type TermRow = Partial<Record<string, string>>

/** The points of a curve are quoted in basis points. */
function rowOf(prod_name: string, points: readonly SnapshotRecord[]): TermRow {
  const row: TermRow = { prod_name }
  for (const { business_term, last_px, market_date } of points) {
    // A quote of 250 becomes "2.5000". A point without a figure gets no key, so its cell is absent
    // and not zero.
    if (isFigure(last_px)) row[`term${business_term}`] = (last_px / 100).toFixed(4)
    // Each point with a date overwrites the one before, so the last one dates the row.
    if (isFigure(market_date)) row.market_date = formatNumberTime(market_date, 'yyyy-MM-dd')
  }
  return row
}

const whole = {
  sort_field_name: 'rinking',
  sort_type: 0,
  special_marker: 1,
  data_count: 10_000,
  start_pos: 0,
}

/** A group that does not answer has its name alone. When none does, the load has failed. */
export async function loadTermRows({ groups }: TermTab): Promise<TermRow[]> {
  // `allSettled` keeps the good answers when one group fails, and holds them in the order of
  // `groups`.
  const answers = await Promise.allSettled(
    Object.values(groups).map((prod_code) => zuf.api.fin.block.sort({ ...whole, prod_code })),
  )
  const failures = answers.filter((answer) => answer.status === 'rejected')
  // Only the first reason is passed on. The tab needs at least one group for there to be one.
  if (failures.length === answers.length) nameRefusal(failures[0]!.reason)
  // Keys and values of one object come in the same order, so the index pairs each name with its
  // own answer.
  return Object.keys(groups).map((name, index) => {
    const answer = answers[index]!
    return rowOf(name, answer.status === 'fulfilled' ? Object.values(answer.value) : [])
  })
}
