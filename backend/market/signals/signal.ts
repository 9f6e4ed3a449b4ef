import type { Market } from '../index'
import type { Security } from '../security'

export interface Signal {
  security: Security
  type: number
  /** Market time in ms. */
  time: number
  /** Figures by their keys; most signals have one, under their own type. */
  results: [key: number, value: number][]
  /** The price of the trade that gave the signal. */
  price?: number
}

/** Some trading minutes of a day, as a detector is handed them. */
export interface Stretch {
  market: Market
  members: readonly Security[]
  dayIndex: number
  from: number
  to: number
  /** What the day has brought before. */
  earlier: readonly Signal[]
}

export type Detector = (stretch: Stretch) => Signal[]

export const signalOf = (
  security: Security,
  type: number,
  time: number,
  value: number,
): Signal => ({ security, type, time, results: [[type, value]] })

export const percent = (price: number, base: number) => (price / base - 1) * 100

/** Orders are told in ten thousands of shares or yuan. */
export const tenThousands = (amount: number) => Math.round(amount / 1000) / 10
