import { words } from '../words'

/** Types of the interbank foreign exchange market, without the market in front. */
export const foreignHqTypeCode = {
  /** Quoted with buy and sell prices. */
  foreignBuySellHqTypeCode: words('FWRX FWQC FWRC FSRX FSRH FSRC FSQX FSQC FFSQX FFSQC'),
  /** Shown by their currency pair instead of their code. */
  foreignMatchHqTypeCode: words('FWRC FWQC FSRC FSQC FFSQC'),
} as const
