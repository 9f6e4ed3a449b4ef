/** A function that shows the profile of a company or an instrument, with the security it starts with. */
export interface F9Entry {
  functionCode: string
  /** The caption in menus. */
  name: string
  /** The sample security; most end in a blank, which parts it from its code in a tab's caption. */
  label: string
  /** The kind of profile. */
  prefix: string
  gilcode: string
}

type Row = readonly [
  functionCode: string,
  name: string,
  label: string,
  prefix: string,
  gilcode: string,
]

const rows: readonly Row[] = [
  ['YHGGF92022083133', '银行港股F9', '长和 ', 'HKF9', '00001.HK'],
  ['YHHSBF92022083132', '银行沪深F9', '浦发银行 ', 'JYF9', '600000.SH'],
  ['YHZQF92022083131', '银行债券F9', '03三峡债 ', 'BONDF9', '120303.SH'],
  ['MBQ1000200', '沪深F9', '浦发银行 ', 'JYF9', '600000.SH'],
  ['MBQ1000391', '京市F9', '诺丝兰德', 'JYF9', '430047.BJ'],
  ['MBQ1000210', '港股F9', '长和 ', 'HKF9', '00001.HK'],
  ['MBQ1000220', '三板F9', '北京时代 ', 'NQF9', '430003.NQ'],
  ['MBQ1000230', '指数F9', '沪深300 ', 'INDEXF9', '000300.SH'],
  ['MBQ1000240', '信用债F9', '03三峡债 ', 'BONDF9', '120303.SH'],
  ['MBQ1000241', '利率债F9', '20国债07 ', 'BONDF9RateSecurities', '019633.SH'],
  ['MBQ1000242', '可转债F9', '杭银转债 ', 'BONDF9Convertible', '110079.SH'],
  ['MBQ1000265', 'ABS债F9', '顺丰01优 ', 'ABSF9', '119461.SZ'],
  ['MBQ1000250', '国债期货F9', '5年期国债期货主力合约 ', 'TBFutureF9', 'TF0I00.CFE'],
  ['MBQ1000860', '商品F9', '沪铜主力合约 ', 'FUTURESF9', 'CU2018.SHF'],
  ['MBQ1000870', '股指F9', '沪深300股指期货主力合约 ', 'SIFutureF9', 'IF0I00.CFE'],
  ['MBQ1000940', '券商资管F9', '东方红-先锋7号', 'BAMF9', 'SEC00001A940.DZ'],
  ['MBQ1001043', '信托F9', '中诚信托', 'F9_XT_2021', 'SEC00001T043.DZ'],
  ['MBQ101150', '银行理财F9', '工银量化理财', 'F9_BANK_FINANCE', 'SEC00001B150.DZ'],
  ['MBQ1000950', '私募基金F9', '东方港湾首创精选1号私募投资基金 ', 'NPOMFF9', 'SEC00001P950.DZ'],
  ['MBQ1000871', '保险F9', ' ', 'INSURF9', 'SEC00001N871.DZ'],
  ['MBQ1000260', '基金F9', '华夏大盘精选混合 ', 'FUNDF9', '000011.OF'],
]

export const f9EntryList: readonly F9Entry[] = rows.map(
  ([functionCode, name, label, prefix, gilcode]) => ({
    functionCode,
    name,
    label,
    prefix,
    gilcode,
  }),
)

export const f9TabPrefix = 'F9-'

/** The data page that knows the current main contract of a futures profile. */
export const f9FuturesPageCodes = {
  byPrefix: { TBFutureF9: 'QHF9GUOZ', FUTURESF9: 'QHF9SP', SIFutureF9: 'QHF9GZ' },
  byFunctionCode: { MBQ1000250: 'QHF9GUOZ', MBQ1000860: 'QHF9SP', MBQ1000870: 'QHF9GZ' },
} satisfies Record<string, Readonly<Record<string, string>>>
