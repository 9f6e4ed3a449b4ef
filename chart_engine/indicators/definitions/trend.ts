import { indicator } from './define'

/** Written with the decimals of the price. */
const prices = { StringFormat: 2 }

/** How far and how steadily prices move in one direction. */
export const trendDefinitions = {
  MACD: indicator(
    'MACD',
    '平滑异同平均',
    'SHORT 12, LONG 26, MID 9',
    ['DIF:EMA(CLOSE,SHORT)-EMA(CLOSE,LONG);', 'DEA:EMA(DIF,MID);', 'MACD:(DIF-DEA)*2,COLORSTICK;'],
    { IsPriceDifference: true },
  ),
  TRIX: indicator('TRIX', '三重指数平均线', 'N 12, M 20', [
    'MTR:=EMA(EMA(EMA(CLOSE,N),N),N);',
    'TRIX:(MTR-REF(MTR,1))/REF(MTR,1)*100;',
    'TRMA:MA(TRIX,M);',
  ]),
  DMA: indicator(
    'DMA',
    '平均差',
    'N1 10, N2 50, M 10',
    ['DIF:MA(CLOSE,N1)-MA(CLOSE,N2);', 'DIFMA:MA(DIF,M);'],
    { IsPriceDifference: true },
  ),
  BBI: indicator(
    'BBI',
    '多空指标',
    'M1 3, M2 6, M3 12, M4 24',
    ['BBI:(MA(CLOSE,M1)+MA(CLOSE,M2)+MA(CLOSE,M3)+MA(CLOSE,M4))/4;'],
    prices,
  ),
  DPO: indicator(
    'DPO',
    '区间震荡线',
    'N 20, M 6',
    ['DPO:CLOSE-REF(MA(CLOSE,N),N/2+1);', 'MADPO:MA(DPO,M);'],
    { IsPriceDifference: true },
  ),
  EXPMA_S: indicator(
    'EXPMA_S',
    '指数平均线(副图)',
    'M1 12, M2 50',
    ['EXP1:EMA(CLOSE,M1);', 'EXP2:EMA(CLOSE,M2);'],
    prices,
  ),
  DMI: indicator('DMI', '趋向指标', 'N 14, MM 6', [
    'TR:=SUM(MAX(MAX(HIGH-LOW,ABS(HIGH-REF(CLOSE,1))),ABS(LOW-REF(CLOSE,1))),N);',
    'HD:=HIGH-REF(HIGH,1);',
    'LD:=REF(LOW,1)-LOW;',
    'DMP:=SUM(IF(HD>0 AND HD>LD,HD,0),N);',
    'DMM:=SUM(IF(LD>0 AND LD>HD,LD,0),N);',
    'PDI:DMP*100/TR;',
    'MDI:DMM*100/TR;',
    'ADX:MA(ABS(MDI-PDI)/(MDI+PDI)*100,MM);',
    'ADXR:(ADX+REF(ADX,MM))/2;',
  ]),
  ASI: indicator('ASI', '振动升降指标', 'N1 10', [
    'LC:=REF(CLOSE,1);',
    'AA:=ABS(HIGH-LC);',
    'BB:=ABS(LOW-LC);',
    'CC:=ABS(HIGH-REF(LOW,1));',
    'DD:=ABS(LC-REF(OPEN,1));',
    'R:=IF(AA>BB AND AA>CC,AA+BB/2+DD/4,IF(BB>CC AND BB>AA,BB+AA/2+DD/4,CC+DD/4));',
    'X:=CLOSE-LC+(CLOSE-OPEN)/2+LC-REF(OPEN,1);',
    'SI:=IF(R=0,0,16*X/R*MAX(AA,BB));',
    'ASI:SUM(SI,0);',
    'ASIT:MA(ASI,N1);',
  ]),
}
