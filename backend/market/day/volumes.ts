import { deviation } from '../random'
import { ruleOn, tradeRules, type TradeRule } from '../time/rules'
import { isIndex, type Security } from '../security'

/** How busy each minute is: most at the opening, more again at the close and after the noon break. */
const shapes = new Map<TradeRule, Float64Array>()
export function shapeOf(rule: TradeRule): Float64Array {
  let shape = shapes.get(rule)
  if (!shape) {
    const { minutes } = rule
    shape = Float64Array.from({ length: minutes + 1 }, (_, i) => {
      const opening = 2.6 * Math.exp(-i / 14)
      const closing = 1.3 * Math.exp((i - minutes) / 9)
      const afternoon = i > minutes / 2 ? 0.5 * Math.exp((minutes / 2 - i) / 10) : 0
      return 0.55 + opening + closing + afternoon
    })
    shapes.set(rule, shape)
  }
  return shape
}

/** Up to this turnover of a day, a share's grows in step with its worth. */
const BRISK_TURNOVER = 4e8

/** The larger a company, the smaller the part of it that changes hands. */
function usualShareVolume({ kind, floating, base }: Security): number {
  const inStep = floating * kind.volume
  return Math.min(inStep, Math.sqrt((inStep * BRISK_TURNOVER) / base))
}

const usualVolume = (security: Security) =>
  security.kind.volume < 1 ? usualShareVolume(security) : security.kind.volume

/** Some companies are always busier than others of their size. */
const ownLevelOf = ({ seed }: Security) => Math.exp(deviation(seed, 84) * 0.6)

/** What moods and changes add to a share's usual volume, on the mean of many days. */
const USUAL_EXCITEMENT = 1.85

const ofMembers = new WeakMap<Security, number>()

/** An index is as busy as its members are together. */
function usualIndexVolume(index: Security): number {
  let volume = ofMembers.get(index)
  if (volume === undefined) {
    volume = 0
    for (const { member } of index.parts?.() ?? [])
      volume += usualVolume(member) * ownLevelOf(member) * USUAL_EXCITEMENT
    ofMembers.set(index, volume)
  }
  return volume || usualVolume(index)
}

/** What a day trades in all; a large change excites. */
export function dayVolume(security: Security, dayIndex: number, change: number): number {
  const months = security.pricing?.().months?.()
  if (months) return months.reduce((sum, month) => sum + dayVolume(month, dayIndex, 0), 0)
  const { kind, seed: own } = security
  const rule = tradeRules[kind.rule]
  const hours = ruleOn(rule, dayIndex).minutes / rule.minutes
  // Indices are made of the same shares: they are busy on the same days, and far steadier than one share.
  if (isIndex(security) && !security.pricing) {
    const typical = usualIndexVolume(security) * hours
    const common = deviation(dayIndex >> 3, 82) * 0.1 + deviation(dayIndex, 83) * 0.08
    return Math.round(typical * Math.exp(common + deviation(own, dayIndex, 83) * 0.04))
  }
  const mood = Math.exp(
    deviation(own, dayIndex >> 3, 82) * 0.45 + deviation(own, dayIndex, 83) * 0.3,
  )
  const typical = usualVolume(security) * hours
  if (security.pricing) return typical * mood
  const ownLevel = ownLevelOf(security)
  const excitement = 1 + (Math.abs(change) * 60) / Math.max(0.5, kind.volatility)
  // A new share changes hands fast, but never all of it.
  const volume = Math.min(
    typical * mood * ownLevel * excitement,
    security.floating * 0.8 || Infinity,
  )
  return Math.max(2, Math.round(volume / kind.lot)) * kind.lot
}
