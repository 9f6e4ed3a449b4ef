import { SecurityFlag } from '@/dictionaries/identity/specialMarker'
import { once } from '@/dictionaries/once'
import { beatsPerMinute } from '../../../day/beats'
import { kinds, type Kind, type KindName } from '../../../kinds'
import { createShares, listedFrom, listingOf, mainOn } from '../../../models/futures'
import { lastDayOfFuture } from '../../../models/lastDays'
import { byDay, byName } from '../../../models/walk'
import { dateOfDay, dayOfDate } from '../../../time/calendar'
import { monthDigits } from '../../../time/months'
import { tradeRules } from '../../../time/rules'
import { steppedBy } from '../../draft'
import type { Family, Ground, Member } from '../../family'
import { haveOptions, varietyOf, varietyRows } from './varieties'

const marketOf = (letters: string) => varietyRows.find((row) => row[0] === letters)![1]!

/** One letter takes a 9 before the digits of a continuous contract. */
const continuousCode = (letters: string, digits: string) =>
  letters.length === 1 ? `${letters}9${digits}` : letters + digits

/** Zhengzhou writes one digit of the year. */
const monthCode = (letters: string, month: number) =>
  letters + monthDigits(month).slice(marketOf(letters) === 'XZCE' ? 1 : 0)

export const mainKey = (letters: string) => `${continuousCode(letters, '888')}.${marketOf(letters)}`

export const monthKey = (letters: string, month: number) =>
  `${monthCode(letters, month)}.${marketOf(letters)}`

const isNight = (kind: KindName) => !['dayFuture', 'indexFuture', 'treasuryFuture'].includes(kind)

const categoryOf = (type: string) =>
  type.startsWith('FF.INDEX') ? 640 : type.startsWith('FF') ? 630 : 610

/** Months that trade less may rest for a whole day. */
const NEARLY_DEAD = 100

/** Where options follow a price, it moves, and so is dealt, at every moment from so many lots a day on. */
const FOLLOWED = 1500

/** What trades fewer lots a day than it has moments has a deal in some minutes alone. */
function tradeOf(lots: number, minutes: number, isFollowed: boolean): Partial<Kind> {
  const volume = Math.ceil(lots)
  const moments = minutes * beatsPerMinute
  if (volume >= (isFollowed ? FOLLOWED : moments)) return { volume: Math.max(volume, moments) }
  const deals = Math.min(Math.sqrt(volume) / 120, volume / minutes)
  return { volume, deals, silence: volume < NEARLY_DEAD ? 0.1 : 0 }
}

function contractsOf(row: string[], ground: Ground): Member[] {
  const [letters = '', market, type = '', name = '', size, tick = '', kindName, lots] = row
  const kind = kindName as KindName
  const marker = isNight(kind) ? SecurityFlag.NightTrading : 0n
  const category = categoryOf(type)
  const model = once(() => varietyOf(letters, ground))
  const today = dayOfDate(ground.date)
  const monthsOn = byDay((day) => listingOf(letters, day).months.map(({ month }) => month))
  const months = monthsOn(today)
  const volume = Number(lots)
  const { minutes } = tradeRules[kinds[kind].rule]
  const stepped = { multiplier: Number(size), ...steppedBy(tick) }
  const shareOn = createShares(letters)
  const traitsOfMonth = byName((share: number) => ({
    ...stepped,
    ...tradeOf(volume * share, minutes, haveOptions.has(letters)),
  }))
  const busyTraits = byName((lots: number) => ({ ...stepped, volume: lots }))
  /** A mean of all contracts knows no smallest change, and moves between their deals. */
  const traitsOfAll = byName((lots: number) => ({ ...stepped, volume: lots, levels: 0, tick: 0 }))
  /** Its month decides whether a contract rests between its deals: so an evening trades as the day before it. */
  function traitsOf(month: number, day: number): Partial<Kind> {
    const { ofMonth, ofDay } = shareOn(month, day)
    const usual = traitsOfMonth(ofMonth)
    if (usual.deals) return usual
    return busyTraits(Math.max(Math.ceil(volume * ofDay), minutes * beatsPerMinute))
  }
  const contract = (member: Member) =>
    Object.assign({ market, type, kind, category, marker }, member)

  const keyOfMonth = byName((month: number) => monthKey(letters, month))
  const monthOf = (month: number): Member =>
    contract({
      code: monthCode(letters, month),
      name: name + monthDigits(month),
      traitsOn: (day) => traitsOf(month, day),
      listed: listedFrom(letters, month),
      expiry: dateOfDay(lastDayOfFuture(letters, month)),
      pricing: () => model().variety.contract(month),
    })

  /** Those that have ended are made for the days on which they were traded; their codes bear the whole year. */
  const tradedIn = byName((month: number) => {
    if (months.includes(month)) return ground.find(keyOfMonth(month))!
    const code = letters + monthDigits(month)
    return ground.past(futures, { ...monthOf(month), code, tradesAs: keyOfMonth(month) })
  })

  return [
    contract({
      code: continuousCode(letters, '888'),
      name: `${name}主力合约`,
      marker: marker | SecurityFlag.MainContract,
      traitsOn: (day) => traitsOf(mainOn(letters, day), day),
      tradesAs: (day) => keyOfMonth(mainOn(letters, day)),
      pricing: () => ({
        price: model().variety.main,
        spot: model().variety.spot,
        month: (day) => tradedIn(mainOn(letters, day)),
        lever: model().lever,
      }),
    }),
    contract({
      code: continuousCode(letters, '000'),
      name: `${name}指数`,
      traitsOn: (day) =>
        traitsOfAll(monthsOn(day).reduce((sum, month) => sum + traitsOf(month, day).volume!, 0)),
      pricing: () => ({
        price: model().variety.index,
        asOn: model().variety.indexAsOn,
        lever: model().lever,
        months: byDay((day) => monthsOn(day).map(tradedIn)),
      }),
    }),
    ...months.map(monthOf),
  ]
}

export const futures: Family = {
  market: 'XSGE',
  type: 'FC',
  kind: 'future',
  category: 610,
  changes: 'byTradingDay',
  members: (ground) => varietyRows.flatMap((row) => contractsOf(row, ground)),
}
