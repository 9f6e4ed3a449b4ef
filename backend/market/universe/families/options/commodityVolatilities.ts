/*
 * Quotes implied volatilities of options on metals and crude oil, by strike and term. Each
 * commodity gives one block per strike, and each block one entry per term, whose pricing is worked
 * out from the commodity's spot, carry and volatility surface. The quoted price is the volatility
 * itself; spot, forward and strike price go along as fields. The trading hours of the exchange
 * decide both when an entry rests and from which day its term counts.
 */
import { tenorYears } from '@/dictionaries/format/tenors'
import { optionMarkets } from '@/dictionaries/options/markets'
import { deltaCaption } from '@/dictionaries/options/strikes'
import { timeToMinutes } from '@/dictionaries/time/sessions'
import { words } from '@/dictionaries/words'
import { smilePoint } from '../../../models/smiles'
import { DAY, type Series } from '../../../models/walk'
import { round } from '../../../round'
import { calendarOf } from '../../../time/calendar'
import { tradeRules } from '../../../time/rules'
import { onDemand, termEntry, type Block } from '../../blocks'
import { readRows } from '../../draft'
import type { Family, Ground, Pricing } from '../../family'
import { carryOf } from '../commodities/varieties'
import { endOfTerm } from '../currencies/currencyTerms'

/** Letters, name, commodity and the unit of its price. */
const rows = readRows(`
  AL Aluminium.LME aluminium USD/MT
  CU Copper.LME copper USD/MT
  ZN Zinc.LME zinc USD/MT
  GC Gold.COMEX gold USD/OZ
  SI Silver.COMEX silver USD/OZ
  BR Brent.ICE crude USD/BBL
`)

/** Options rest when their exchange does. */
const [london, elsewhere] = [{ rule: 'londonOption' }, { rule: 'metal' }] as const
/**
 * The suffix of the name decides: aluminium, copper and zinc follow London, the two COMEX metals
 * and Brent the other rule.
 */
const traitsOf = (name: string) => (name.endsWith('.LME') ? london : elsewhere)

const terms = words('1W 2W 1M 2M 3M 6M 9M 1Y 18M 2Y')

function pricingOf(row: string[], strike: string, term: string, ground: Ground): Pricing {
  const [, name = '', commodity = '', unit = ''] = row
  const { region, sections } = tradeRules[traitsOf(name).rule]
  const { days, indexAt } = calendarOf(region)
  // The day turns at the opening and not at midnight, so trading after midnight still belongs to
  // the day before.
  const opening = timeToMinutes(sections[0]!.open_time)
  /** Terms count from the day whose trading a minute belongs to; that of a Friday ends on Saturday morning. */
  const dayOf = (minute: number) => days[indexAt(Math.floor((minute - opening) / DAY))]!
  const years = tenorYears(term)
  const { spot } = ground.commodities(commodity)
  const carry = carryOf(commodity, ground)
  // Carry grows simply with time: a spot of 9000 with a carry of 0.04 over half a year gives 9180.
  const forward: Series = (minute) => spot(minute) * (1 + carry(minute) * years)
  const { volatility, moneyness } = smilePoint(ground.surfaces(commodity), strike, years)
  return {
    price: volatility,
    fields: {
      spot_px: (minute) => round(spot(minute), 2),
      forward_px: (minute) => round(forward(minute), 2),
      // The strike is quoted as a delta, so its price has to be found: moneyness is its ratio to
      // the forward, and it moves with the surface.
      excution_px: (minute) => round(forward(minute) * moneyness(minute), 2),
      money_type: unit,
      expire_date: (minute) => endOfTerm(dayOf(minute), term, region),
    },
  }
}

/**
 * The type made here must match the keys of the family's type names, as both are the letters
 * followed by _OPT.
 */
function blocksOf(row: string[]): Block[] {
  const [letters = '', name = ''] = row
  const { axes, blockOf } = optionMarkets.XBCMOPV
  const type = `${letters}_OPT`
  return axes!.strikes.map((strike) => [
    blockOf({ name, value: type }, strike),
    terms.map((term) =>
      termEntry(
        letters + strike.value + term,
        term,
        {
          type,
          name: `${letters} OPT ${deltaCaption(strike.value)} ${term}`,
          traits: traitsOf(name),
        },
        (ground) => pricingOf(row, strike.value, term, ground),
      ),
    ),
  ])
}

export const commodityVolatilities: Family = {
  market: 'XBCMOPV',
  type: 'AL_OPT',
  typeNames: Object.fromEntries(rows.map(([letters, name = '']) => [`${letters}_OPT`, name])),
  kind: 'volatility',
  category: 703,
  ...onDemand(/\.XBCMOPV$/, () => rows.flatMap(blocksOf)),
}
