import { DAY } from '../../../models/walk'
import { fraction } from '../../../random'
import { calendarOf, dayOfDate } from '../../../time/calendar'
import { readRows } from '../../draft'
import type { Family, Member } from '../../family'
import { houseOf, openFundMake } from '../../funds'

/** What the funds of a name hold, and the first of their codes. */
const holdings = readRows(`
  纳斯达克100(QDII) NDX.GL-AMER 8001
  标普500(QDII) SPX.GL-AMER 8021
  恒生指数(QDII) HSI.XHKG-I 8041
  日经225(QDII) N225.GL-N225 8061
  德国DAX(QDII) GDAXI.GL-GDAXI 8081
  黄金ETF联接 AU9999.T.AUCFES 9001
  有色金属期货联接 CU888.XSGE 9021
  豆粕期货联接 M9888.XDCE 9041
`)

const HOUSES = 15
const CLOSE = 15 * 60

/** The oldest was as old as this at the end of 2026, in days, and the youngest a few weeks. */
const [OLDEST, YOUNGEST] = [4000, 20]

/** Open-end funds that follow an index abroad or a commodity. They began at one yuan, and many of them lately. */
export const overseasFunds: Family = {
  ...openFundMake,
  members: ({ seed, date, priceOf, walks }) =>
    holdings.flatMap(([word = '', tracks = '', first]) =>
      Array.from({ length: HOUSES }, (_, index): Member => {
        const { days, indexAt } = calendarOf('china')
        const code = `00${Number(first) + index}`
        const age = YOUNGEST + Math.floor(fraction(seed, Number(code), 22) ** 2 * OLDEST)
        const born = dayOfDate(20261225) - age
        const listed = days[indexAt(Math.min(born, dayOfDate(date) - YOUNGEST))]!
        return {
          code,
          gilCode: `${code}.OF`,
          name: houseOf(code) + word,
          traits: openFundMake.traits,
          base: 1,
          listed,
          fund: { style: 'index', house: houseOf(code), tracks },
          pricing() {
            const [level, astray] = [priceOf(tracks), walks(`astray ${index}`, 0.0004, 20)]
            const worth = (minute: number) => level(minute) * (1 + astray(minute))
            const atFirst = worth(listed * DAY + CLOSE)
            return { price: (minute) => worth(minute) / atFirst }
          },
        }
      }),
    ),
}
