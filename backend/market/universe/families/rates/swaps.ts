import { tenorYears } from '@/dictionaries/format/tenors'
import { words } from '@/dictionaries/words'
import type { Kind, KindName } from '../../../kinds'
import { DAY, YEAR, type Series } from '../../../models/walk'
import { hashText } from '../../../random'
import { dayOfDate } from '../../../time/calendar'
import { timestampOf } from '../../../time/moments'
import { membersOf, onDemand, termEntry, type Block } from '../../blocks'
import type { Family, FieldOfMoment, Member } from '../../family'
import { delayed, delayedTime } from '../delayed'
import {
  asCurve,
  asDeals,
  asQuotes,
  deposit,
  fr007,
  loanRates,
  middleOf,
  moneyRates,
  quotedOnly,
  shibor3M,
  shiborOvernight,
  type Priced,
  type Reference,
} from './swapRates'

/** One way in which the swaps of a reference rate are published. */
interface Publication {
  type: string
  caption: string
  kind: KindName
  priced: Priced
}

/** By the ending of their codes. */
const publications = {
  T: { type: 'CIRS', caption: '成交', kind: 'swapDeal', priced: asDeals },
  Q: { type: 'CIRSQ', caption: '报价', kind: 'swapQuote', priced: asQuotes },
  RC: { type: 'CIRSRC', caption: '行情曲线', kind: 'swapCurve', priced: asCurve },
  FC: { type: 'CIRSFC', caption: '定盘曲线', kind: 'repoFixing', priced: asCurve },
  C: { type: 'CIRSC', caption: '收盘曲线', kind: 'closingCurve', priced: asCurve },
  S: { type: 'CIRSS', caption: '结算', kind: 'closingCurve', priced: (price) => ({ price }) },
} satisfies Record<string, Publication>

type Ending = keyof typeof publications

/** What a day usually brings: most of it exchanges the repo rate, for one year or five. */
function dealingOf({ name }: Reference, term: string): Partial<Kind> {
  // The longest terms go for days without a deal.
  if (tenorYears(term) > 5) return { silence: 0.7, volume: 2e8 }
  const [ofRate = 0.01, ofTerm = 0.1] = [shares.rates[name], shares.terms[term]]
  const volume = 4e10 * ofRate * ofTerm
  return { volume, deals: Math.min(0.6, 0.12 + volume / 4e10) }
}
const shares: Record<'rates' | 'terms', Partial<Record<string, number>>> = {
  rates: { FR007: 1, Shibor_3M: 0.15, FDR007: 0.03 },
  terms: { '1Y': 1, '5Y': 1, '2Y': 0.5, '3M': 0.3, '6M': 0.4, '9M': 0.3 },
}
const timeOfDeal: FieldOfMoment = (_, __, dealTime) => timestampOf(dealTime() ?? 0)

function blockOf(rate: Reference, ending: Ending): Block {
  const { type, caption, kind, priced }: Publication = publications[ending]
  const entries = rate.terms.map((term) => {
    const code = `${rate.prefix}${term.replace('×', 'X')}.${ending}`
    const traits = ending === 'T' ? dealingOf(rate, term) : undefined
    const identity = { type, kind, traits, name: `${rate.name} ${term} ${caption}` }
    return termEntry(code, term, identity, ({ curves, meanOf }) => ({
      ...priced(middleOf(rate, term, curves), hashText(code), meanOf(`${code}.MMCFES`)),
      fields: { contract_type: term, ...(traits && { data_timestamp: timeOfDeal }) },
    }))
  })
  return [`${rate.prefix}.${ending}.XBMM`, entries]
}

const spreadsOf = (rate: Reference): Reference => ({
  ...rate,
  prefix: `${rate.prefix}SPD`,
  terms: words('6M×1Y 9M×1Y 1Y×2Y 1Y×5Y 2Y×5Y'),
})

/** Deals spell the loan rates without their "Y", and quotes the deposit rate with a letter for its 1. */
const references: Partial<Record<Ending, Reference[]>> = {
  T: [
    ...moneyRates,
    deposit,
    ...loanRates.map((rate) => ({ ...rate, prefix: rate.prefix.replace('YLPR', 'LPR') })),
  ],
  Q: [
    ...moneyRates,
    { ...deposit, prefix: 'IRSIYD' },
    ...loanRates,
    ...quotedOnly,
    ...[fr007, shibor3M].map(spreadsOf),
  ],
  RC: [fr007, shibor3M],
  FC: [...moneyRates, ...loanRates],
  C: [...moneyRates, ...loanRates],
}

const blocksOf = (endings: Ending[]) =>
  endings.flatMap((ending) => references[ending]!.map((rate) => blockOf(rate, ending)))

const interbank = { market: 'MMCFES', type: 'CIRS', kind: 'swapDeal', category: 309 } as const

const swaps: Family = {
  ...interbank,
  typeNames: Object.fromEntries(
    Object.values(publications).map(({ type, caption }) => [type, `利率互换${caption}`]),
  ),
  // What has ticks is listed: a terminal takes its sessions from the market's detail.
  members: (ground) => blocksOf(['T', 'Q', 'RC']).flatMap((block) => membersOf(block, ground)),
  ...onDemand(/^IRS.*\.XBMM$/, () => blocksOf(['T', 'Q', 'RC', 'FC', 'C'])),
}

/** Deals in standard swaps are told as late as their quotes. */
const timeOfLateDeal: FieldOfMoment = (_, __, dealTime) => {
  const time = dealTime()
  return time === undefined ? 0 : delayedTime(Math.floor(time / 60_000))
}

/** The reference rate of a standard swap, and the months that a contract runs and that lie between two of them. */
const standards: Partial<Record<string, [Reference, months: number]>> = {
  SS011M: [shiborOvernight, 1],
  SS1W3M: [fr007, 3],
  SR073M: [fr007, 3],
  SS3M: [shibor3M, 3],
}

/** One week's Shibor lies below the repos of a week, whose curve it shares. */
const discounts: Partial<Record<string, number>> = { SS1W3M: 0.06 }

const CONTRACTS = 4

/** YYMM of the contracts that trade on a date. */
function monthsAfter(date: number, step: number) {
  const present = Math.floor(date / 10_000) * 12 + (Math.floor(date / 100) % 100)
  return Array.from({ length: CONTRACTS }, (_, index) => {
    const month = (Math.floor(present / step) + 1 + index) * step - 1
    return (Math.floor(month / 12) % 100) * 100 + (month % 12) + 1
  })
}

const standardSwaps: Family = {
  ...interbank,
  blockOf(block, { date }) {
    const series = /^(\w+)\.T\.XBMM$/.exec(block)?.[1] ?? ''
    const step = standards[series]?.[1]
    return step ? monthsAfter(date, step).map((month) => `${series}_${month}.T`) : undefined
  },
  memberOf(code, { curves, meanOf }): Member | undefined {
    const [, contract = '', series = '', month, ending] =
      /^((\w+)_(\d{4}))\.([TQS])$/.exec(code) ?? []
    if (!Object.hasOwn(standards, series)) return undefined
    const [rate, months] = standards[series]!
    const { type, caption, kind, priced }: Publication = publications[ending as Ending]
    const isDeal = ending === 'T'
    const [at, length] = [rate.curveOf(curves), months / 12]
    const firstDay = dayOfDate(Number(`20${month}15`))
    const forward: Series = (minute) => {
      const start = Math.max(0, (firstDay * DAY - minute) / YEAR)
      const earned = at(start + length, minute) * (start + length) - at(start, minute) * start
      return earned / length - (discounts[series] ?? 0)
    }
    const lately: Series = (minute) => forward(delayed(minute))
    return {
      code,
      type,
      kind,
      name: `${contract} ${caption}`,
      listed: firstDay - 500,
      pricing: () => ({
        ...priced(isDeal ? lately : forward, hashText(code), meanOf(`${code}.MMCFES`)),
        fields: { contract_type: contract, ...(isDeal && { data_timestamp: timeOfLateDeal }) },
      }),
    }
  },
}

export const swapFamilies = [swaps, standardSwaps]
