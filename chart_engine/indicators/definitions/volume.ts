import { indicator } from './define'

const whole = { FloatPrecision: 0 }

/** Volume, amount and what is computed from them. */
export const volumeDefinitions = {
  VOL: indicator(
    'VOL',
    '成交量',
    'MAVOL5 5, MAVOL10 10',
    ['VOL:VOL,VOLSTICK;', 'MAVOL5:MA(VOL,MAVOL5);', 'MAVOL10:MA(VOL,MAVOL10);'],
    { ...whole, HasAverages: true },
  ),
  BONDVOL: indicator('BONDVOL', '成交量', '', ['VOL:VOL,BONDVOLSTICK;'], whole),
  DBONDAMO: indicator('DBONDAMO', '成交额', '', ['AMOW:AMOUNT,BONDVOLSTICK;'], whole),
  TUR: indicator('TUR', '换手率', '', ['TUR:TUR/100,VOLSTICK;'], { FloatPrecision: 2 }),
  AMO: indicator(
    'AMO',
    '成交金额',
    'MAAMO5 5, MAAMO10 10',
    ['AMOW:AMOUNT,VOLSTICK;', '      MAAMO5:MA(AMOW,MAAMO5);', '      MAAMO10:MA(AMOW,MAAMO10);'],
    { HasAverages: true },
  ),
  CJL: indicator('CJL', '期货持仓量', '', ['持仓量:VOLINSTK,VOLSTICK;']),
  /** A line in a range of its own, where CJL has bars from zero. */
  CJL2: indicator('CJL2', '期货持仓量', '', ['持仓量:VOLINSTK;'], whole),
  VR: indicator('VR', '成交量变异率', 'N 26, M 6', [
    'LC:=REF(CLOSE,1);',
    'UP:=SUM(IF(CLOSE>LC,VOL,0),N);',
    'DOWN:=SUM(IF(CLOSE<LC,VOL,0),N);',
    'EVEN:=SUM(IF(CLOSE=LC,VOL,0),N);',
    'VR:(UP*2+EVEN)/(DOWN*2+EVEN)*100;',
    'MAVR:MA(VR,M);',
  ]),
  OBV: indicator(
    'OBV',
    '能量潮',
    'M 30',
    ['LC:=REF(CLOSE,1);', 'OBV:SUM(IF(CLOSE>LC,VOL,IF(CLOSE<LC,-VOL,0)),0);', 'MAOBV:MA(OBV,M);'],
    whole,
  ),
  PVI: indicator('PVI', '正成交量指标', 'N 72', [
    'GAIN:=IF(VOL>REF(VOL,1),CLOSE/REF(CLOSE,1),1);',
    'PVI:100*EXP(SUM(LN(GAIN),0));',
    'MAPVI:MA(PVI,N);',
  ]),
}
