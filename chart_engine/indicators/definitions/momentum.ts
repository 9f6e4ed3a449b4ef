/*
 * Defines indicators that compare the close with recent highs, lows, averages or earlier closes.
 * Later statements build on earlier ones, so their order matters: in KDJ, RSV feeds K, K feeds D,
 * and J takes both. J can leave the range from 0 to 100: K 80 and D 65 give 3 * 80 - 2 * 65 = 110.
 */
import { indicator } from './define'

/**
 * For MTM, ATR and WAD, whose results are in units of price. The others divide one price term or
 * count by another and multiply by 100, so they do not depend on how high the price is.
 */
const differences = { IsPriceDifference: true }

/** Where the price stands within its recent range, and how fast it got there. */
export const momentumDefinitions = {
  KDJ: indicator('KDJ', '经典版KDJ', 'N 9, M1 3, M2 3', [
    'RSV:=(CLOSE-LLV(LOW,N))/(HHV(HIGH,N)-LLV(LOW,N))*100;',
    'K:SMA(RSV,M1,1);',
    'D:SMA(K,M2,1);',
    'J:3*K-2*D;',
  ]),
  RSI: indicator('RSI', '相对强弱指标', 'N1 6, N2 12, N3 24', [
    'CHANGE:=CLOSE-REF(CLOSE,1);',
    'RSI1:SMA(MAX(CHANGE,0),N1,1)/SMA(ABS(CHANGE),N1,1)*100;',
    'RSI2:SMA(MAX(CHANGE,0),N2,1)/SMA(ABS(CHANGE),N2,1)*100;',
    'RSI3:SMA(MAX(CHANGE,0),N3,1)/SMA(ABS(CHANGE),N3,1)*100;',
  ]),
  WR: indicator('WR', '威廉指标', 'N 10, N1 6', [
    'WR1:100*(HHV(HIGH,N)-CLOSE)/(HHV(HIGH,N)-LLV(LOW,N));',
    'WR2:100*(HHV(HIGH,N1)-CLOSE)/(HHV(HIGH,N1)-LLV(LOW,N1));',
  ]),
  BIAS: indicator('BIAS', '乖离率', 'N1 6, N2 12, N3 24', [
    'BIAS1:(CLOSE-MA(CLOSE,N1))/MA(CLOSE,N1)*100;',
    'BIAS2:(CLOSE-MA(CLOSE,N2))/MA(CLOSE,N2)*100;',
    'BIAS3:(CLOSE-MA(CLOSE,N3))/MA(CLOSE,N3)*100;',
  ]),
  MTM: indicator(
    'MTM',
    '动量线',
    'N 12, M 6',
    ['MTM:CLOSE-REF(CLOSE,N);', 'MTMMA:MA(MTM,M);'],
    differences,
  ),
  PSY: indicator('PSY', '心理线', 'N 12, M 6', [
    'PSY:COUNT(CLOSE>REF(CLOSE,1),N)/N*100;',
    'PSYMA:MA(PSY,M);',
  ]),
  ARBR: indicator('ARBR', '人气意愿指标', 'N 26', [
    'AR:SUM(HIGH-OPEN,N)/SUM(OPEN-LOW,N)*100;',
    'BR:SUM(MAX(0,HIGH-REF(CLOSE,1)),N)/SUM(MAX(0,REF(CLOSE,1)-LOW),N)*100;',
  ]),
  ATR: indicator(
    'ATR',
    '真实波幅',
    'N 14',
    ['MTR:MAX(MAX(HIGH-LOW,ABS(REF(CLOSE,1)-HIGH)),ABS(REF(CLOSE,1)-LOW));', 'ATR:MA(MTR,N);'],
    differences,
  ),
  WAD: indicator(
    'WAD',
    '威廉多空力度线',
    'M 30',
    [
      'LC:=REF(CLOSE,1);',
      'MIDA:=IF(CLOSE>LC,CLOSE-MIN(LC,LOW),IF(CLOSE<LC,CLOSE-MAX(LC,HIGH),0));',
      'WAD:SUM(MIDA,0);',
      'MAWAD:MA(WAD,M);',
    ],
    differences,
  ),
}
