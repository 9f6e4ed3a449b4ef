import { tenorDays } from '@/dictionaries/format/tenors'
import { Lever } from '../../../models/lever'
import type { Series } from '../../../models/walk'
import { calendarOf, dayOfDate } from '../../../time/calendar'
import { readRows } from '../../draft'
import type { Family } from '../../family'

/** Code, term, name and the amount of a day in units of 100 million. */
const rows = readRows(`
  L001 1D 隔夜 620
  L007 7D 7天 480
  L014 14D 14天 210
  L021 21D 21天 70
  L1M 1M 1个月 95
  L2M 2M 2个月 30
  L3M 3M 3个月 26
  L4M 4M 4个月 6
  L6M 6M 6个月 8
  L9M 9M 9个月 3
  L1Y 1Y 1年 4
`)

/** Nobody borrows for this term on the day on which the market is started. */
const UNWANTED = 'L9M'

/** Fees for borrowing bonds: they rise with the term, and with what money costs. Group 2 is the day's weighted mean. */
export const bondLending: Family = {
  market: 'BONDCFES',
  type: 'FBLR',
  typeNames: { FBLR: '债券借贷' },
  kind: 'moneyRate',
  category: 522,
  lateMembers: ({ curves, walks, meanOf, date }) =>
    rows.map(([code = '', term = '', name, amount]) => ({
      code,
      name: `债券借贷${name}`,
      traits: {
        volume: Number(amount) * 1e8,
        // Every beat deals a lot at least: larger ones would make all days of a long term alike.
        lot: 10_000,
        silentDay: code === UNWANTED ? calendarOf('china').indexAt(dayOfDate(date)) : undefined,
      },
      pricing() {
        const days = tenorDays(term)
        const [repo, own] = [
          curves.moneyRate('repo', days),
          walks(`lending ${code}`, 0.01, 2, 'yuan'),
        ]
        const premium = 0.45 * Math.sqrt(days / 365)
        const lever = new Lever()
        const price: Series = (minute) =>
          0.16 * repo(minute) + premium + own(minute) + lever.at(minute)
        return {
          price,
          lever,
          groups: { 1: price, 2: meanOf(`${code}.BONDCFES`) },
          fields: { business_term: term, contract_type: code },
        }
      },
    })),
}
