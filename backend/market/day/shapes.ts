import { timeToMinutes, type TradeSection } from '@/dictionaries/time/sessions'
import { words } from '@/dictionaries/words'
import { lengthOf, tradeRules, type TradeRule } from '../time/rules'

const DAY = 1440

/** How busy the hours of long days are, as "until*activity"; 1 is their mean. All hours of other days are alike. */
const activities = new Map([
  [tradeRules.worldFuture.id, '1500*0.5 2100*0.7 0000*2.4 0400*1.5 0500*1.8 0700*0.2'],
  [tradeRules.londonMetal.id, '0900*0.5 1500*0.8 1600*1 0000*1.65 0300*0.9 0700*0.2'],
  [tradeRules.foreignExchange.id, '1200*1.9 1330*0.8 1700*1.7 2330*0.3'],
])

/** The activity of each minute of a section. */
function activityOf(text: string, { open_time }: TradeSection): (minute: number) => number {
  const open = timeToMinutes(open_time)
  const parts = words(text).map((part) => {
    const [time = 0, activity = 0] = part.split('*').map(Number)
    return { until: (timeToMinutes(time) - open + DAY) % DAY, activity }
  })
  return (minute) => parts.find(({ until }) => minute <= until)!.activity
}

/** The orders that a pause has gathered: none in a few minutes, and most in a night. */
const gatheredIn = (pause: number) => (pause < 30 ? 0 : pause < 300 ? 0.5 : 1.8)

/** The minutes after which a day goes on behind a pause, and how busy it then is. */
function reopeningsOf({ sections }: TradeRule) {
  let after = 0
  return sections.slice(1).map(({ open_time }, index) => {
    const before = sections[index]!
    after += lengthOf(before)
    const pause = timeToMinutes(open_time) - timeToMinutes(before.close_time)
    return { after, gathered: gatheredIn((pause + DAY) % DAY) }
  })
}

/** How busy a minute is in which nothing of this happens. */
export const USUAL = 0.55

function buildShape(rule: TradeRule): Float64Array {
  const { id, minutes, sections } = rule
  const reopenings = reopeningsOf(rule)
  const text = activities.get(id)
  const activityAt = text ? activityOf(text, sections[0]!) : () => 1
  return Float64Array.from({ length: minutes + 1 }, (_, i) => {
    const opening = 2.6 * Math.exp(-i / 14)
    const closing = 1.3 * Math.exp((i - minutes) / 9)
    const reopening = reopenings.reduce(
      (sum, { after, gathered }) => (i > after ? sum + gathered * Math.exp((after - i) / 10) : sum),
      0,
    )
    return activityAt(i) * (USUAL + opening + closing + reopening)
  })
}

/** How busy each minute is: most at the opening, more again at the close and behind a long pause. */
const shapes = new Map<TradeRule, Float64Array>()
export function shapeOf(rule: TradeRule): Float64Array {
  let shape = shapes.get(rule)
  if (!shape) shapes.set(rule, (shape = buildShape(rule)))
  return shape
}
