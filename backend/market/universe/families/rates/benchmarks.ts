import { mean } from 'simple-statistics'
import { tenorYears } from '@/dictionaries/format/tenors'
import { words } from '@/dictionaries/words'
import type { Curve } from '../../../models/curves'
import { DAY, type Series } from '../../../models/walk'
import { hashText } from '../../../random'
import { dateOfDay, dayOfDate } from '../../../time/calendar'
import { blockRow, onDemand, termEntry, type Block } from '../../blocks'
import { readRows } from '../../draft'
import type { Family } from '../../family'

const regions = { ASIA: '亚洲', EUROPE: '欧洲', AMERICA: '美洲', OTHER: '大洋洲及非洲' }

/** Region, currency, the step in which the rate moves, and its name. */
const centralBanks = readRows(`
  ASIA CNY 0.1 中国7天逆回购利率
  ASIA JPY 0.25 日本无担保隔夜拆借目标利率
  ASIA KRW 0.25 韩国基准利率
  ASIA HKD 0.25 中国香港贴现窗基本利率
  ASIA MYR 0.25 马来西亚隔夜政策利率
  ASIA THB 0.25 泰国1天回购利率
  ASIA SAR 0.25 沙特回购利率
  EUROPE EUR 0.25 欧元区存款便利利率
  EUROPE GBP 0.25 英国银行利率
  EUROPE CHF 0.25 瑞士政策利率
  EUROPE SEK 0.25 瑞典政策利率
  EUROPE NOK 0.25 挪威政策利率
  EUROPE PLN 0.25 波兰参考利率
  EUROPE RUB 0.5 俄罗斯关键利率
  AMERICA USD 0.25 美国联邦基金目标利率
  AMERICA CAD 0.25 加拿大隔夜目标利率
  AMERICA MXN 0.25 墨西哥隔夜目标利率
  OTHER AUD 0.25 澳大利亚现金目标利率
  OTHER NZD 0.25 新西兰官方现金利率
  OTHER ZAR 0.25 南非回购利率
`)

/** Times in which a bank has held its rate, whatever the market did. */
const held: Partial<Record<string, { from: number; until: number; rate: number }>> = {
  JPY: { from: 20160216, until: 20240319, rate: -0.1 },
  CHF: { from: 20250620, until: Infinity, rate: 0 },
}

/** Days from one meeting to the next. */
const MEETINGS = 42

/** Meetings that a bank lets pass after a move before it moves the other way. */
const PATIENCE = 5

/** The market knows its bank: it is by now where the bank will be in the middle of so many meetings. */
const FORESIGHT = 4

/** The mean of a series over a time ahead, read at so many moments of it. */
const meanAhead =
  (series: Series, minutes: number, moments: number): Series =>
  (minute) =>
    mean(Array.from({ length: moments }, (_, i) => series(minute + (i * minutes) / moments)))

/** Each meeting takes the rate one step towards the short end of the market, unless that is to turn too soon. */
function policyRate(currency: string, step: number, { at }: Curve): Series {
  const [firstDay, hold] = [dayOfDate(20040101) - (hashText(currency) % MEETINGS), held[currency]]
  const market = meanAhead((minute) => at(0, minute), FORESIGHT * MEETINGS * DAY, FORESIGHT)
  const wantedAt = (meeting: number) =>
    Math.round(market((firstDay + meeting * MEETINGS) * DAY) / step)
  const decided: number[] = []
  let lastMove = { meeting: 0, direction: 0 }

  function decide(meeting: number) {
    const wanted = wantedAt(meeting)
    const before = decided[meeting - 1] ?? wanted
    const direction = Math.sign(wanted - before)
    const turns = direction === -lastMove.direction
    if (turns && meeting - lastMove.meeting <= PATIENCE) return before
    if (direction) lastMove = { meeting, direction }
    return before + direction
  }

  return (minute) => {
    const day = Math.floor(minute / DAY)
    const date = dateOfDay(day)
    if (hold && date >= hold.from && date < hold.until) return hold.rate
    const meeting = Math.max(0, Math.floor((day - firstDay) / MEETINGS))
    while (decided.length <= meeting) decided.push(decide(decided.length))
    return decided[meeting]! * step
  }
}

const benchmark = { kind: 'benchmark', category: 309 } as const

const policyRates: Family = {
  ...benchmark,
  market: 'GLMM',
  type: 'BIR.ASIA',
  typeNames: Object.fromEntries(
    Object.entries(regions).map(([region, name]) => [`BIR.${region}`, `${name}央行基准利率`]),
  ),
  members: ({ curves }) =>
    centralBanks.map(([region, currency = '', step, name = '']) => ({
      code: `${currency}BIR`,
      type: `BIR.${region}`,
      name,
      pricing: () => ({ price: policyRate(currency, Number(step), curves.of(currency)) }),
    })),
}

/** Code, name, currency, when it is fixed, what it pays over that currency's curve, and its terms. The last one has ceased. */
const lendingRates = [
  ['HIBOR', '港元HIBOR', 'HKD', 'hongKongFixing', 0.15, 'ON 1W 2W 1M 2M 3M 6M 12M'],
  ['CNHHIBOR', '离岸人民币HIBOR', 'CNH', 'hongKongFixing', 0.1, 'ON 1W 2W 1M 2M 3M 6M 12M'],
  ['EURIBOR', '欧元EURIBOR', 'EUR', 'europeanFixing', 0.12, '1W 1M 3M 6M 12M'],
  ['TIBOR', '日元TIBOR', 'JPY', 'japaneseFixing', 0.08, '1W 1M 3M 6M 12M'],
  ['TSOFR', '美元期限SOFR', 'USD', 'americanFixing', 0, '1M 3M 6M 12M'],
  ['BBSW', '澳元BBSW', 'AUD', 'benchmark', 0.1, '1M 2M 3M 4M 5M 6M'],
  ['LIBOR', '美元LIBOR', 'USD', 'benchmark', 0.26, ''],
] as const

const lendingBlock = ([
  code,
  name,
  currency,
  rule,
  spread,
  terms,
]: (typeof lendingRates)[number]): Block => [
  `${code}.XBGLMM`,
  words(terms)
    .filter(Boolean)
    .map((term) =>
      termEntry(code + term, term, { name: name + term, traits: { rule } }, (ground) => {
        const [{ at }, years] = [ground.curves.of(currency), tenorYears(term)]
        const centralBank = ground.priceOf(`${currency.replace('CNH', 'CNY')}BIR.GLMM`)
        const paid = meanAhead(centralBank, years * 365 * DAY, 10)
        // What the central bank pays until the end counts most, but the less, the longer the term.
        const weight = 0.85 / (1 + 2 * years)
        // Banks ask more of one another, the longer they lend.
        const above = spread * (0.4 + Math.sqrt(years))
        return {
          price: (minute) => at(years, minute) + (paid(minute) - at(0, minute)) * weight + above,
        }
      }),
    ),
]

const lending: Family = {
  ...benchmark,
  market: 'GLMM',
  type: 'IBOR',
  typeNames: { IBOR: '银行间拆借利率' },
  ...onDemand(/\.XBGLMM$/, () => lendingRates.map(lendingBlock)),
}

const lendingList: Family = {
  ...benchmark,
  market: 'XBGLMM',
  type: 'IBOR',
  ...onDemand(/^XBGLMM$/, () => [
    ['XBGLMM', lendingRates.map((rate) => blockRow(lendingBlock(rate), 'IBOR', rate[1]))],
  ]),
}

export const benchmarkFamilies = [policyRates, lending, lendingList]
