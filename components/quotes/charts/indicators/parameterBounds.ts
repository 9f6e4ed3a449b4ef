/*
 * Holds the permitted range of each indicator's parameters, written as short texts that are parsed
 * once when the module loads. The result is looked up first by indicator and then by parameter
 * name, and the order of the names follows the text.
 */
import type { IndicatorName } from './indicatorLists'

/** The least and the greatest value of a parameter. */
export type Bounds = readonly [least: number, greatest: number]
/**
 * Keyed by the parameter's name as the indicator's script spells it.
 */
export type ParameterBounds = Readonly<Record<string, Bounds>>

/** "N 2-90, M1 2-30" */
const bounds = (text: string): ParameterBounds =>
  Object.fromEntries(
    text.split(', ').map((part) => {
      // "N 2-90" splits into "N" and "2-90", then into 2 and 90. Parts must be separated by a
      // comma and one space, and a bound can't be negative, since the minus sign would be taken
      // for the separator.
      const [name = '', range = ''] = part.split(' ')
      const [least = 0, greatest = 0] = range.split('-').map(Number)
      return [name, [least, greatest] as const]
    }),
  )

/**
 * One object serves every indicator that refers to it, so a changed range applies to all of them.
 */
const threeAverages = bounds('N1 2-250, N2 2-250, N3 2-250')
const twoAverages = bounds('M1 2-500, M2 2-500')

/** Bounds by indicator, as its settings know it: the moving average is "MA" there. */
export const indexParamsThresholdTable: Readonly<Partial<Record<string, ParameterBounds>>> = {
  MACD: bounds('SHORT 2-200, LONG 2-200, MID 2-200'),
  KDJ: bounds('N 2-90, M1 2-30, M2 2-30'),
  RSI: bounds('N1 2-120, N2 2-250, N3 2-500'),
  BOLL: bounds('N 2-1000, M 1-10'),
  DMI: bounds('N 2-90, MM 2-60'),
  BIAS: threeAverages,
  ASI: bounds('N1 2-60'),
  OBV: bounds('M 2-100'),
  WAD: bounds('M 2-120'),
  PSY: bounds('N 2-100, M 2-100'),
  ATR: bounds('N 2-300'),
  PVI: bounds('N 2-250'),
  SAR: bounds('P 1-200, STEP 1-200, MAXP 5-100'),
  TRIX: bounds('N 2-100, M 2-100'),
  ARBR: bounds('N 2-120'),
  VR: bounds('N 2-100, M 2-100'),
  DPO: bounds('N 2-90, M 2-60'),
  DMA: bounds('N1 2-60, N2 2-250, M 2-100'),
  BBI: bounds('M1 2-100, M2 2-100, M3 2-100, M4 2-100'),
  MTM: bounds('N 2-120, M 2-60'),
  /** 0 hides a line. */
  MA: bounds('M1 0-1000, M2 0-1000, M3 0-1000, M4 0-1000, M5 0-1000, M6 0-1000'),
  WR: bounds('N 2-100, N1 2-100'),
  DKX: bounds('M 2-250'),
  ENE: bounds('N 2-120, M1 2-120, M2 2-120'),
  EXPMA: twoAverages,
  EXPMA_S: twoAverages,
  VOL: bounds('MAVOL5 2-500, MAVOL10 2-500'),
  AMO: bounds('MAAMO5 2-500, MAAMO10 2-500'),
} satisfies Record<IndicatorName | 'VOL' | 'AMO', ParameterBounds>
