import type { TradeSection } from '../time/sessions'
import { clockIn } from './clock'
import { type MarketStatus, sectionStatus } from './sectionStatus'

/** What is known of an exchange before its market summary arrives. */
export interface FuturesTimeData {
  /** Set by charts that offer the choice; the hours follow the exchange's own clock. */
  TimeType: number
  GetDecimal: (key: string) => number
  GetMarketStatus: (key: string, now?: Date) => MarketStatus
}

interface Exchange {
  timeZone: string
  /** Hours that a trading day begins before its date; its sections count from there. */
  eve?: number
  sections: readonly TradeSection[]
  decimals: number
  /** Decimals of the products that differ. */
  products: Readonly<Record<string, number>>
}

/** "CL2412.XNYM" → "CL" */
const productOf = (key: string) => /^(.+?)\d{3,4}\./.exec(key)?.[1]?.toUpperCase() ?? ''

const HOUR = 3_600_000

const exchange = ({
  timeZone,
  eve = 0,
  sections,
  decimals,
  products,
}: Exchange): FuturesTimeData => ({
  TimeType: 0,
  GetDecimal: (key) => products[productOf(key)] ?? decimals,
  GetMarketStatus: (_key, now = new Date()) =>
    sectionStatus(sections, clockIn(new Date(now.getTime() + eve * HOUR), timeZone)),
})

/** From 18:00 to 17:00. */
const newYork = {
  timeZone: 'America/New_York',
  eve: 6,
  sections: [{ open_time: 0, close_time: 2300 }],
}

export const g_NYMEXTimeData = exchange({
  ...newYork,
  decimals: 2,
  products: { QM: 3, NG: 3, QG: 3, RB: 4, HO: 4, PL: 1, PA: 1 },
})

export const g_COMEXTimeData = exchange({
  ...newYork,
  decimals: 2,
  products: { GC: 1, MGC: 1, SI: 3, QI: 4, HG: 4, QC: 3 },
})

export const g_NYBOTTimeData = exchange({
  timeZone: 'America/New_York',
  eve: 4,
  sections: [{ open_time: 0, close_time: 2200 }],
  decimals: 2,
  products: { CC: 0, DX: 3, YG: 1, YI: 3 },
})

export const g_CBOTTimeData = exchange({
  timeZone: 'America/Chicago',
  eve: 7,
  sections: [{ open_time: 0, close_time: 2300 }],
  decimals: 2,
  // Bonds are quoted in fractions of 1/32 to 1/256.
  products: { YM: 0, MYM: 0, ZQ: 4, ZB: 5, UB: 5, ZN: 6, TN: 6, ZF: 7, ZT: 8 },
})

export const g_LMETimeData = exchange({
  timeZone: 'Europe/London',
  sections: [{ open_time: 100, close_time: 1900 }],
  decimals: 2,
  products: {},
})

/** The exchanges of mainland China. */
export const g_FuturesTimeData = exchange({
  timeZone: 'Asia/Shanghai',
  sections: [
    { open_time: 2100, close_time: 230 },
    { open_time: 900, close_time: 1130 },
    { open_time: 1330, close_time: 1500 },
  ],
  decimals: 0,
  products: {
    AU: 2,
    SC: 1,
    T: 3,
    TF: 3,
    TS: 3,
    TL: 3,
    IF: 1,
    IH: 1,
    IC: 1,
    IM: 1,
    I: 1,
    J: 1,
    JM: 1,
  },
})
