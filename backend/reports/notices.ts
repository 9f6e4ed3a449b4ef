/*
 * Supplies the message centre with notices. Those of past working days are computed from the day
 * and the round whenever somebody asks, and are not stored; pushed ones stay in memory as long as
 * the object does. Finding and paging both go through the same joined list, so an id from a page
 * can be looked up again while its day is within the 61 kept.
 */
import { number, type Params } from '../http/call'
import type { Market } from '../market'
import { fraction, hash, pick } from '../market/random'
import { companyNameOf } from '../market/security'

export interface Notice {
  id: string
  title: string
  description: string
  infoSource: string
  /** When the notice came, by the market's clock. */
  time: number
}

const DAY = 86_400_000
const MINUTE = 60_000
const DAYS_KEPT = 61
/** When a working day's notices come, in minutes: before the open, around noon, after the close. */
const rounds = [8 * 60, 11 * 60 + 30, 16 * 60]

type Subject = (name: string, figure: number) => [title: string, description: string]

const subjects: [source: string, write: Subject][] = [
  [
    '公司公告',
    (name, figure) => [
      `${name}拟回购不超过${figure}亿元股份`,
      `${name}公告，拟以自有资金通过集中竞价方式回购股份，总额不超过${figure}亿元，用于员工持股计划。`,
    ],
  ],
  [
    '公司公告',
    (name, figure) => [
      `${name}：控股股东增持${figure}00万股`,
      `${name}控股股东于近日增持公司股份${figure}00万股，并承诺六个月内不减持。`,
    ],
  ],
  [
    '交易所',
    (name) => [
      `${name}收到监管工作函`,
      `交易所就定期报告的信息披露事项向${name}发出监管工作函，要求公司在五个交易日内书面回复。`,
    ],
  ],
  [
    '财经快讯',
    (name, figure) => [
      `${name}签订${figure}亿元重大合同`,
      `${name}与客户签订总额约${figure}亿元的合同，预计对未来两年的经营业绩产生积极影响。`,
    ],
  ],
  [
    '研究所',
    (name, figure) => [
      `${figure + 2}家机构调研${name}`,
      `${name}近日接待${figure + 2}家机构调研，交流内容集中于在手订单、产能安排与分红计划。`,
    ],
  ],
]

const isWeekend = (day: number) => new Date(day * DAY).getUTCDay() % 6 === 0

/** What the message centre has told: two months that follow from the seed, and what was pushed since the start. */
export function createNotices({ clock, universe }: Market) {
  const pushed: Notice[] = []

  function make(day: number, round: number): Notice {
    const shares = universe.ofMarket('XSHG.ESA.M')
    // The remainder depends on how many shares there are, so a day and round name the same company
    // only while that list stays the same.
    const about = shares[hash(day, round, 1) % shares.length]!
    const own = hash(day, round, about.seed)
    const [infoSource, write] = pick(subjects, fraction(own, 1))
    // An own of 28 leaves 10, which makes the figure 12: 12亿元 in one text, 1200万股 in another.
    const [title, description] = write(companyNameOf(about), 2 + (own % 18))
    // With fractions from 0 to 1 the rounds end by 9:20, 12:50 and 17:20, so they do not overlap
    // and their order is that of their times.
    const time = day * DAY + (rounds[round]! + fraction(own, 2) * 80) * MINUTE
    return { id: `notice-${day}-${round}`, title, description, infoSource, time }
  }

  /** Newest first. */
  function all(): Notice[] {
    // The last entry is the oldest push, as add puts new ones in front. Computed notices stop at
    // its time, so pushed ones can stand before them without sorting.
    const end = pushed.at(-1)?.time ?? clock.now()
    const days = Array.from({ length: DAYS_KEPT }, (_, back) => Math.floor(end / DAY) - back)
    const made = days
      .filter((day) => !isWeekend(day))
      .flatMap((day) => rounds.map((_, round) => make(day, round)).toReversed())
    return [...pushed, ...made.filter(({ time }) => time <= end)]
  }

  function publishDate(time: number) {
    const text = new Date(time).toISOString()
    const isToday = Math.floor(time / DAY) === Math.floor(clock.now() / DAY)
    return isToday ? text.slice(11, 19) : text.slice(0, 10)
  }

  return {
    find: (id: string) => all().find((notice) => notice.id === id),

    add(title: string, description: string) {
      // Nothing is taken out of the list, so its length gives a number not used yet.
      const id = `notice-pushed-${pushed.length + 1}`
      pushed.unshift({ id, title, description, infoSource: '系统', time: clock.now() })
      return { id, title, description }
    },

    /** As the message centre lists them, a page at a time. */
    history(params: Params) {
      const notices = all()
      const size = number(params, 'pageSize', 20)
      // Page 2 of 20 starts at 20; a page past the end is empty, while found still tells the
      // total.
      const start = (number(params, 'pageNo', 1) - 1) * size
      const dataList = notices
        .slice(start, start + size)
        .map(({ id, title, time, infoSource }) => ({
          id,
          title,
          publishDate: publishDate(time),
          infoSource,
        }))
      return { code: 200, data: { dataList, found: notices.length } }
    },
  }
}

export type Notices = ReturnType<typeof createNotices>
