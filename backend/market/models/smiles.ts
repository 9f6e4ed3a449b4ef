import { ATM } from '@/dictionaries/options/strikes'
import { distribution } from './options'
import type { Surface } from './volatility'
import type { Series } from './walk'

/** How many deviations lie beyond a chance of at most a half. */
function deviationsBeyond(chance: number): number {
  let [low, high] = [0, 6]
  while (high - low > 1e-9) {
    const middle = (low + high) / 2
    if (distribution(-middle) > chance) low = middle
    else high = middle
  }
  return low
}

/** A point of a smile: its volatility in per cent, and its strike as a multiple of the forward. */
export interface SmilePoint {
  volatility: Series
  moneyness: Series
}

/** At the forward ("ATM"), or where the option has a delta against the forward: "25P", "10C". */
export function smilePoint(surface: Surface, strike: string, years: number): SmilePoint {
  if (strike === ATM)
    return { volatility: (minute) => 100 * surface.atTheMoney(years, minute), moneyness: () => 1 }
  const deviations = deviationsBeyond(parseInt(strike) / 100) * (strike.endsWith('C') ? 1 : -1)
  const root = Math.sqrt(years)
  const distanceAt = (volatility: number) =>
    volatility * root * (deviations + (volatility * root) / 2)

  // Strike and volatility depend on each other, and settle within a few rounds.
  function settle(minute: number) {
    let volatility = surface.atTheMoney(years, minute)
    for (let round = 0; round < 3; round++)
      volatility = surface.at(distanceAt(volatility), years, minute)
    return volatility
  }
  return {
    volatility: (minute) => 100 * settle(minute),
    moneyness: (minute) => Math.exp(distanceAt(settle(minute))),
  }
}

/** The volatility at a strike, or one made of several: a risk reversal ("25RR") or a butterfly ("25BF"). */
export function quotedVolatility(surface: Surface, kind: string, years: number): Series {
  const of = (strike: string) => smilePoint(surface, strike, years).volatility
  if (!/RR|BF/.test(kind)) return of(kind)
  const [put, call, middle] = [of(`${parseInt(kind)}P`), of(`${parseInt(kind)}C`), of(ATM)]
  return kind.endsWith('RR')
    ? (minute) => call(minute) - put(minute)
    : (minute) => (call(minute) + put(minute)) / 2 - middle(minute)
}

/** Rates in per cent. The forward is dear and a matrix has hundreds of them: it is found once a minute and handed on. */
export interface RateOption {
  forward: Series
  strikeAt: (forward: number) => number
  /** In basis points. */
  normalAt: (forward: number, minute: number) => number
}

/**
 * The log-normal volatility in per cent that gives the same price, after forward and strike have been raised by a
 * shift. There is none where one of them is not above zero at the given minute.
 */
export function logNormal(option: RateOption, shift: number, now: number): Series | undefined {
  const { forward, strikeAt, normalAt } = option
  if (Math.min(forward(now), strikeAt(forward(now))) + shift <= 0) return undefined
  // On other days they may have been below zero; the line must stay finite there.
  const raised = (rate: number) => Math.max(0.05, rate + shift)
  return (minute) => {
    const rate = forward(minute)
    const from = raised(rate)
    const to = raised(strikeAt(rate))
    const perRate = Math.abs(from - to) < 1e-9 ? 1 / from : Math.log(from / to) / (from - to)
    return normalAt(rate, minute) * perRate
  }
}
