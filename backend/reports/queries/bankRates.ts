import { words } from '@/dictionaries/words'
import { dateIn, number, type Params } from '../../http/call'
import type { Market } from '../../market'
import { unitOf } from '../../market/history/closes'
import { currencyOf } from '../../market/models/currencyTable'
import { fraction, hashText } from '../../market/random'
import { round } from '../../market/round'
import { calendarOf } from '../../market/time/calendar'
import { dayMeant } from '../../market/time/clock'
import { pairOf } from '../../market/universe/families/currencies/currencyPairs'
import type { QuoteSource } from '../../quote/source'

const BANK = '银行/币种'

const banks = words(`
  华岳银行 东浦银行 瑞江银行 恒川银行 云汇银行 长汀银行 中澜银行 海樾银行 鼎湖银行 北辰银行 南屿银行 嘉禾农商行
  西岭银行 锦澜银行 松溪银行 泰川银行 青岚银行 望海银行 枫桥农商行 清湾农商行
`)
const currencies = words('USD EUR JPY HKD GBP AUD CAD CHF SGD NZD')
/** Every bank deals in the first ones. */
const EVERYWHERE = 4

/** By price type: how far a bank's price lies from the parity, at least and at most, in per cent. */
const margins: Partial<Record<number, [number, number]>> = {
  1: [-0.15, -0.4],
  2: [0.15, 0.4],
  3: [-0.9, -2.4],
  4: [0.45, 0.9],
  5: [-0.03, 0.03],
}

/** Yuan for a hundred of a currency by the last parity up to a day, and the day on which that was fixed. */
function parityOf(market: Market, currency: string, day: number) {
  const pair = pairOf(`${currency}CNY`)
  const security = market.universe.find(`${pair.code}.CPR.FXCFES`)!
  const { moment, hasPrice, last } = market.quote(security)
  const today = moment.dayIndex
  const dayIndex = Math.min(calendarOf('china').indexAt(day), hasPrice ? today : today - 1)
  const price = dayIndex === today ? last : market.closes.closeOf(security, dayIndex)
  return { dayIndex, parity: (price / unitOf(security)) * (100 / pair.unit) }
}

function bankRates({ market }: QuoteSource, query: Params) {
  const type = number(query, 'PriceType')
  const day = dayMeant(market.clock, dateIn(query, 'TradingDate'))
  const margin = margins[type]
  if (!margin || !(day >= calendarOf('china').days[0]!)) return { columnmeta: {}, rows: [] }

  const [least, most] = margin
  const columns = currencies.map((code, index) => {
    const { dayIndex, parity } = parityOf(market, code, day)
    function priceAt(bank: string) {
      const seed = hashText(bank + code)
      if (index >= EVERYWHERE && fraction(seed, 0) < 0.14) return null
      // A bank is dear or cheap by habit, and a little by the day.
      const dearness = 0.8 * fraction(seed, type) + 0.2 * fraction(seed, type, dayIndex)
      const price = parity * (1 + (least + (most - least) * dearness) / 100)
      return round(price).toFixed(parity < 10 ? 4 : 2)
    }
    return { name: currencyOf(code).name, priceAt }
  })

  const rows = banks.map((bank) => ({
    [BANK]: bank,
    ...Object.fromEntries(columns.map(({ name, priceAt }) => [name, priceAt(bank)])),
  }))
  return {
    columnmeta: Object.fromEntries(Object.keys(rows[0]!).map((name) => [name, 'String'])),
    rows,
  }
}

/** The answer names its columns beside its rows. */
export const bankRateQueries = {
  'FT.Bondamentals.Quotation.InterbankForeignExchangeRate': bankRates,
}
