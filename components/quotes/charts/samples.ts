/*
 * Builds the fixed securities and the share quote that tests feed to code working on market data.
 * Each security comes from one text, split at "|" into product code, market and type, with the
 * code serving as name too. `quote` starts from a trading share and lets the given fields override
 * it; its cast means that a field left out is simply undefined at run time.
 */
import type { SnapshotRecord, StockCodeKey } from '@/contract/security'

/** One security of each kind that tests need: "600000|XSHG|ESA.M". */
const security = (text: string): StockCodeKey => {
  // Parts missing at the end become empty strings, not undefined; parts after the third are
  // dropped.
  const [prod_code = '', finance_mic = '', hq_type_code = ''] = text.split('|')
  return { prod_code, finance_mic, hq_type_code, prod_name: prod_code }
}

/**
 * The product code alone does not identify an entry: `index` and `fund` both have 000001, and
 * `currency` and `currencyForward` differ in nothing but their type.
 */
export const samples = {
  share: security('600000|XSHG|ESA.M'),
  growth: security('300750|XSHE|ESA.GEM'),
  index: security('000001|XSHG|MRI'),
  globalIndex: security('N225|GL-N225|N225'),
  copper: security('CU888|XSGE|FC.METAL'),
  sugarCall: security('SR2703MSC5000|XZCE-O|MS.SR'),
  ratio: security('J-JM|TQRM-IPS|J_JMCC'),
  futuresIndex: security('608005|CCI|CFFEX'),
  fund: security('000001|OF|OF'),
  currency: security('USDCNY.T|FXCFES|FSRH'),
  currencyIndex: security('CFETSRMB.I|FXCFES|RMBI'),
  currencyForward: security('USDCNY.T|FXCFES|FFRX'),
  globalCurrency: security('USDCNH.ZIVE|RDNQ|FSQ'),
  gold: security('AU9999.T|AUCFES|GSRX'),
  goldSwap: security('AU9999.T|AUCFES|GWRX'),
  repo: security('R001.T|MMCFES|CPR'),
  exchangeRepo: security('204001|XSHG|D.REPO'),
  rate: security('SHIBOR|MMCFES|CBSA'),
  bondIndex: security('X01|BONDCFES|BNPJI'),
  interbankBond: security('200001.T|BONDCFES|FBR'),
  bondForward: security('BF0007|BONDCFES|FBFR'),
  exchangeBond: security('019547|XSHG|D.GB'),
  customIndex: security('1|XUDQ-I|MRI'),
}

/** A share's quote in the middle of a morning. */
export const quote = (fields: Partial<SnapshotRecord> = {}) =>
  ({
    prod_code: '600000',
    hq_type_code: 'XSHG.ESA.M',
    trade_status: 'TRADE',
    market_date: 20261225,
    data_timestamp: 100_305_000,
    last_px: 10,
    ...fields,
  }) as SnapshotRecord
