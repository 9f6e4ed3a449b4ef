/*
 * Defines indicators whose scripts call for market-wide or company data such as MARGIN, UPCOUNT or
 * FINANCE. Each carries a Condition with a list of periods, and ADL's also lists security codes.
 * Only Margin2 and ADL take an argument, the length of the average in their second statement.
 */
import { indicator } from './define'

/**
 * Shared by UpDownAnalyze, HK2SHSZ and ShareHolder; the others leave FloatPrecision unset.
 * Condition is added beside it in each entry, not here.
 */
const whole = { FloatPrecision: 0 }

/** Indicators that need more than the security's own bars; until such data comes they stay empty. */
export const marketDefinitions = {
  MarginProportion: indicator('融资占比(%)', '融资占比', '', ['占比:MARGIN(2);'], {
    Condition: { Period: [0] },
  }),
  Margin2: indicator(
    '两融余额',
    '融资融券余额',
    'N 5',
    ['T1:MARGIN(1);', '        T2:MA(MARGIN(1),N);'],
    { Condition: { Period: [0] } },
  ),
  UpDownAnalyze: indicator(
    '涨跌趋势',
    '涨跌趋势',
    '',
    ["上涨家数:UPCOUNT('CNA.CI'),COLORRED;", "下跌家数:DOWNCOUNT('CNA.CI'),COLORGREEN;"],
    { ...whole, Condition: { Period: [101, 102, 0] } },
  ),
  HK2SHSZ: indicator('北上资金', '北上资金', '', ['净流入:HK2SHSZ(1),COLORSTICK;'], {
    ...whole,
    Condition: { Period: [101, 102, 0] },
  }),
  ShareHolder: indicator('股东人数', '股东人数', '', ['人数:FINANCE(100);'], {
    ...whole,
    Condition: { Period: [0, 2, 1, 3] },
  }),
  VOLRate: indicator('量比', '量比', '', ['LIANGBI:VOLR;'], { Condition: { Period: [101, 102] } }),
  ADL: indicator(
    '腾落指标',
    '腾落指标',
    'M 7',
    ['ADL:SUM(ADVANCE-DECLINE,0);', 'MAADL:MA(ADL,M);'],
    {
      StringFormat: 2,
      Condition: {
        Period: [0, 1, 21, 2, 9, 3],
        Include: [
          '000001.SH',
          '000003.SH',
          '000016.SH',
          '000300.SH',
          '000905.SH',
          '399001.SZ',
          '399005.SZ',
          '399006.SZ',
        ],
      },
    },
  ),
}
