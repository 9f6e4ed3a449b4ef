import { tradeOn } from '../history/tradedDays'
import { byName, wobble } from '../models/walk'
import type { Kind } from '../kinds'
import { deviation, hashText } from '../random'
import { isFuture, type Security } from '../security'
import { ruleOn, tradeRules } from '../time/rules'

/** Up to this turnover of a day, a share's grows in step with its worth. */
const BRISK_TURNOVER = 2e8

/** The larger a company, the smaller the part of it that changes hands. */
function usualShareVolume({ kind, floating, base }: Security): number {
  const inStep = floating * kind.volume
  return Math.min(inStep, Math.sqrt((inStep * BRISK_TURNOVER) / base))
}

const usualVolume = (security: Security, { volume }: Kind) =>
  volume < 1 ? usualShareVolume(security) : volume

/** Some companies are always busier than others of their size. */
const ownLevelOf = ({ seed }: Security) => Math.exp(deviation(seed, 84) * 0.6)

let [moodDay, mood] = [0, 0]

/** How busy the whole market is on a day: that swells and ebbs over weeks. */
export function marketMood(dayIndex: number): number {
  if (dayIndex !== moodDay) {
    moodDay = dayIndex
    mood = Math.exp(0.2 * wobble(82, dayIndex, 20) + 0.12 * deviation(dayIndex, 83))
  }
  return mood
}

/** The months of a variety are held and dealt in alike: so the busiest stays the main one. */
export const seedOfVariety = byName((code) => hashText(/^.[a-z]*/i.exec(code)![0]))

/** Days next to each other are alike. */
const ownMoodOf = (own: number, dayIndex: number) =>
  Math.exp(0.45 * wobble(own, dayIndex, 8) + 0.15 * deviation(own, dayIndex, 83))

/** What a security trades in a day; a large change excites. */
export function dayVolume(security: Security, dayIndex: number, change: number): number {
  const contracts = security.pricing?.().contracts?.()
  if (contracts) return contracts.reduce((sum, one) => sum + dayVolume(one, dayIndex, 0), 0)
  const { kind, seed } = tradeOn(security, dayIndex)
  if (!kind.volume) return 0
  const rule = tradeRules[kind.rule]
  const hours = ruleOn(rule, dayIndex).minutes / rule.minutes
  const own = isFuture(security) ? seedOfVariety(security.code) : seed
  const typical = usualVolume(security, kind) * hours * ownMoodOf(own, dayIndex)
  if (security.pricing) return typical
  const excitement = 1 + (Math.abs(change) * 60) / Math.max(0.5, kind.volatility)
  const wanted = typical * marketMood(dayIndex) * ownLevelOf(security) * excitement
  // A new share changes hands fast, but never all of it.
  const most = security.floating * 0.8
  const volume = most ? most * Math.tanh(wanted / most) : wanted
  return Math.max(2, Math.round(volume / kind.lot)) * kind.lot
}
