import { timeToMinutes } from '@/dictionaries/time/sessions'
import { words } from '@/dictionaries/words'
import { hash, sequence } from '../random'

const DAY = 1440

/** The world's day begins at 8:00 in Beijing. */
export const dayBreak = 480

/**
 * How much a price moves in each minute until a time, as "time*activity": most while its traders are at work. When
 * China's exchanges pause, what follows them waits as well, or each break would end with a jump.
 */
const activities = {
  currencies: '0900*1 1500*4 2100*1 0100*3 0800*1',
  world:
    '0900*0.6 1015*4 1030*0.3 1130*4 1330*0.7 1500*4 2100*0.6 2300*4 0100*1.5 0230*0.8 0800*0.15',
  china:
    '0900*0.1 1015*4 1030*0.3 1130*4 1330*0.2 1500*4 2100*0.15 2300*2 0100*0.3 0230*0.15 0800*0.03',
  // Goods that nobody trades at night have little news there.
  chinaByDay: '0900*0.1 1015*4 1030*0.3 1130*4 1330*0.2 1500*4 2100*0.1 0800*0.1',
  yuan: '0900*0.1 1200*3 1330*0.3 1515*3 1700*1 0800*0.03',
}

/** Whose hours a price keeps. */
export type Hours = keyof typeof activities

const bridgeCount = 64

/** The course of a day. */
export interface Pulse {
  /** How much of a day's movement has happened after each of its minutes. */
  progress: Float64Array
  /** Wanderings of a day that end where they began, by any whole number. Each walk blends two, so no day is computed. */
  bridgeOf: (chance: number) => Float32Array
}

function progressOf(text: string): Float64Array {
  const progress = new Float64Array(DAY + 1)
  let minute = 0
  for (const part of words(text)) {
    const [time = 0, activity = 0] = part.split('*').map(Number)
    const end = (timeToMinutes(time) - dayBreak + DAY - 1) % DAY
    for (; minute <= end; minute++) progress[minute + 1] = progress[minute]! + activity
  }
  return progress.map((sum) => sum / progress[DAY]!)
}

function createPulse(text: string): Pulse {
  const progress = progressOf(text)
  const bridges: Float32Array[] = []

  function build(number: number): Float32Array {
    const random = sequence(hash(number, 201))
    const bridge = new Float32Array(DAY + 1)
    for (let i = 1; i <= DAY; i++) {
      const step = 2.449 * Math.sqrt(progress[i]! - progress[i - 1]!)
      bridge[i] = bridge[i - 1]! + (random() + random() - 1) * step
    }
    const end = bridge[DAY]!
    for (let i = 1; i <= DAY; i++) bridge[i]! -= end * progress[i]!
    return bridge
  }

  return {
    progress,
    bridgeOf: (chance) => (bridges[chance % bridgeCount] ??= build(chance % bridgeCount)),
  }
}

const pulses = new Map<Hours, Pulse>()

export function pulseOf(hours: Hours): Pulse {
  let pulse = pulses.get(hours)
  if (!pulse) pulses.set(hours, (pulse = createPulse(activities[hours])))
  return pulse
}
