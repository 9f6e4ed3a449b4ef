/*
 * Defines the indicators that share the price axis, as scripts with default arguments. A script
 * refers to its arguments by name, so renaming one means changing both texts. The key is what a
 * lookup uses, while Name may repeat: MA, MA4, MA5 and MA6 are all named MA.
 */
import { indicator } from './define'

/** Drawn over the prices, and therefore written as they are. */
const prices = { IsMainIndex: true }
/**
 * Used by the four MA entries; the spread keeps IsMainIndex true for them.
 */
const averages = { ...prices, HasAverages: true }

/**
 * ENE is the middle of its two bands, not the average itself: at an average of 100, the defaults
 * 11 and 9 give 111 and 91, hence 101.
 */
export const mainDefinitions = {
  MA: indicator(
    'MA',
    '均线',
    'M1 5, M2 10, M3 20',
    ['MA1:MA(CLOSE,M1);', 'MA2:MA(CLOSE,M2);', 'MA3:MA(CLOSE,M3);'],
    averages,
  ),
  MA4: indicator(
    'MA',
    '均线',
    'M1 5, M2 10, M3 20, M4 30',
    ['MA1:MA(CLOSE,M1);', 'MA2:MA(CLOSE,M2);', 'MA3:MA(CLOSE,M3);', 'MA4:MA(CLOSE,M4);'],
    averages,
  ),
  MA5: indicator(
    'MA',
    '均线',
    'M1 5, M2 10, M3 20, M4 30, M5 60',
    [
      'MA1:MA(CLOSE,M1)',
      'MA2:MA(CLOSE,M2);',
      'MA3:MA(CLOSE,M3);',
      'MA4:MA(CLOSE,M4);',
      'MA5:MA(CLOSE,M5);',
    ],
    averages,
  ),
  MA6: indicator(
    'MA',
    '均线',
    'M1 5, M2 10, M3 20, M4 30, M5 60, M6 120',
    [
      'MA5:MA(CLOSE,M1);',
      'MA10:MA(CLOSE,M2);',
      'MA20:MA(CLOSE,M3);',
      'MA30:MA(CLOSE,M4);',
      'MA60:MA(CLOSE,M5);',
      'MA120:MA(CLOSE,M6);',
    ],
    averages,
  ),
  BOLL: indicator(
    'BOLL',
    '布林线',
    'N 20, M 2',
    ['STDN:=STD(CLOSE,N);', 'BOLL:MA(CLOSE,N);', 'UPPER:BOLL+M*STDN;', 'LOWER:BOLL-M*STDN;'],
    prices,
  ),
  SAR: indicator('SAR', '抛物转向', 'P 10, STEP 2, MAXP 20', ['SAR1:SAR(P,STEP,MAXP);'], prices),
  ENE: indicator(
    'ENE',
    '轨道线',
    'N 10, M1 11, M2 9',
    ['UPPER:(1+M1/100)*MA(CLOSE,N);', 'LOWER:(1-M2/100)*MA(CLOSE,N);', 'ENE:(UPPER+LOWER)/2;'],
    prices,
  ),
  EXPMA: indicator(
    'EXPMA',
    '指数平均线',
    'M1 12, M2 50',
    ['EXP1:EMA(CLOSE,M1);', 'EXP2:EMA(CLOSE,M2);'],
    prices,
  ),
  DKX: indicator(
    'DKX',
    '多空线',
    'M 10',
    ['MID:=(3*CLOSE+LOW+OPEN+HIGH)/6;', 'DKX:WMA(MID,20);', 'MADKX:MA(DKX,M);'],
    prices,
  ),
}
