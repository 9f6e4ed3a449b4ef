/** The plates of a build that asks no data browser for them: market codes stand for their members. */
import { words } from '../words'
import { type PlateId, plateIdByName } from './plates'

export interface LocalPlate {
  sectornum: string
  parentsectornum: string | 0
  prod_name: string
  category: number
  hascomponents: 0 | 1
  /** Empty where the number is the data vendor's. */
  blockcode?: ''
  marketCodes?: string[]
  children?: LocalPlate[]
}

type Row = readonly [number: string, name: string, marketCodes?: string]

/** The numbers that are not the vendor's: one digit, or two numbers joined. */
const isOwnNumber = (number: string) => /^\d(-|$)/.test(number)

const plate = ([sectornum, prod_name, markets]: Row, parent?: LocalPlate): LocalPlate => ({
  sectornum,
  parentsectornum: parent?.sectornum ?? 0,
  prod_name,
  category: parent?.category ?? 1,
  hascomponents: 1,
  ...(!isOwnNumber(sectornum) && { blockcode: '' }),
  ...(markets && { marketCodes: words(markets) }),
})

function group(row: Row, category: number, rows: readonly Row[]): LocalPlate {
  const parent: LocalPlate = { ...plate(row), category, hascomponents: 0 }
  return { ...parent, children: rows.map((child) => plate(child, parent)) }
}

const SHANGHAI_A = 'XSHG.ESA.M XSHG.KSH'
const SHENZHEN_A = 'XSHE.ESA.M XSHE.ESA.SMSE XSHE.ESA.GEM'
const SHENZHEN_FUNDS = 'XSHE.EM.SF XSHE.EM.ETF XSHE.EM.LOF XSHE.EM.CEF'
const WESTERN_INDICES = 'GL-AMER.AMER GL-SAPI.SAPI GL-LEUM.LEUM GL-GSPTSE.GSPTSE'

export const localPlateTree: readonly LocalPlate[] = [
  group(['11', '沪深'], 1, [
    ['1101001', '全部A股', `${SHANGHAI_A} ${SHENZHEN_A}`],
    ['1-2', '全部B股', 'XSHG.ESB XSHE.ESB'],
    ['1-3', '沪深债券', 'XSHG.D XSHE.D'],
    ['1-4', '沪深基金', 'XSHG.EU XSHE.EU'],
    ['1101002', '上证A股', SHANGHAI_A],
    ['1101010', '上证B股', 'XSHG.ESB'],
    ['1-7', '上证债券', 'XSHG.D'],
    ['1211003', '上证基金', 'XSHG.EU'],
    ['1101003', '深证A股', SHENZHEN_A],
    ['1101011', '深证B股', 'XSHE.ESB'],
    ['1-11', '深证债券', 'XSHE.D'],
    ['1211004', '深证基金', SHENZHEN_FUNDS],
  ]),
  plate(['1101006', '创业板', 'XSHE.ESA.GEM']),
  plate(['1101025', '科创板', 'XSHG.KSH']),
  plate(['6', '北交所', 'NEEQ.LXJJ']),
  plate(['5', '股转(新三板)', 'NEEQ']),
  group(['14', '港股', 'XHKG-M.ES XHKG-G XHKG-I.MRI'], 1, [
    ['1401002', '香港主板', 'XHKG-M.ES'],
    ['1401003', '创业板', 'XHKG-G'],
    ['6-3', '指数', 'XHKG-I.MRI'],
  ]),
  group(['18', '期货'], 6, [
    ['1804', '中金期货', 'CCFX'],
    ['7-2', '上海商品', 'XSGE'],
    ['7-3', '大连商品', 'XDCE'],
    ['7-4', '郑州商品', 'XZCE'],
    ['7-5', '上证能源', 'XINE'],
  ]),
]

const LAST_NAME = 67

export const localPlateIdByName: Readonly<Partial<Record<number, PlateId>>> = {
  ...Object.fromEntries(Object.entries(plateIdByName).filter(([name]) => +name <= LAST_NAME)),
  26: 1824,
  58: 'shangHuiGou',
  59: 'shenHuiGou',
}

const marketsOfPlates: Record<PlateId, string> = {
  1104: 'XBHS.HY',
  1108: 'XBHS.GN',
  1109: 'XBHS.DY',
  1102: 'XBHS.ZJHHY',
  1101001: 'XSHG.ESA.M XSHE.ESA.M',
  1101009: 'XSHG.ESB XSHE.ESB',
  1101005: 'XSHE.ESA.SMSE',
  1101006: 'XSHE.ESA.GEM',
  1101027: 'XSHG.ESA.M',
  1101025: 'XSHG.KSH',
  1401002: 'XHKG-M.ES',
  1401003: 'XHKG-G.ES',
  1211003: 'XSHG.EU',
  1211004: SHENZHEN_FUNDS,
  1819006004: 'XSGE.FC.SILVER XSGE.FC.GOLD',
  1819006003: 'XINE.FC.LU XINE.FC.OIL',
  1819006002: 'XSGE.FC.METAL',
  1819006001: 'XZCE.FC.AP XZCE.FC.COTTON',
  1804: 'CCFX',
  1801: 'XSGE',
  1824: 'XINE',
  1802: 'XDCE',
  1803: 'XZCE',
  1701021: WESTERN_INDICES,
  1701019: WESTERN_INDICES,
  1701020: WESTERN_INDICES,
  1701001: 'XSHG.MRI',
  1701002: 'XSHE.MRI',
  1701026: 'CSI',
  1701003: 'CSI.MRI.SZSE CSI.MRI.SSE CSI.MRI.OTHER CSI.MRI.HS CSI.MRI.HK CSI.MRI.GLB CSI.MRI.AP',
  shangHuiGou: 'XSHG.D',
  shenHuiGou: 'XSHG.D',
}

/** No market stands for these: their own number leads to their block. */
const platesWithoutMarket = words(`
  1401001 1401009 1401010 1401006 1401005 1401007 1101007 1101008 1101010 1101003 1101011
`)

export const localPlateMarkets: Readonly<Partial<Record<PlateId, string[] | string>>> = {
  banKuaiZhiShu: 'banKuaiZhiShu',
  ...Object.fromEntries(Object.entries(marketsOfPlates).map(([id, codes]) => [id, words(codes)])),
  ...Object.fromEntries(platesWithoutMarket.map((id) => [id, [id]])),
}

/** By market code or plate id. */
export const localBlockCodes: Readonly<Partial<Record<PlateId, string>>> = {
  'XSHG.ESA.M': 'X00001.XI.VEPUHS',
  'XSHE.ESA.M': 'X00001.XI.VEPUHS',
  'XSHG.ESB': 'X00008.XI.VEPUHS',
  'XSHE.ESB': 'X00008.XI.VEPUHS',
  'XSHE.ESA.SMSE': 'X00005.XI.VEPUHS',
  'XSHG.KSH': 'X00032.XI.VEPUHS',
  1401001: 'X06965.XI.VEPUHK',
  1401009: 'X06972.XI.VEPUHK',
  1401010: 'X06973.XI.VEPUHK',
  1405001: 'X07331.XI.VEPUHK',
  1401006: 'X06970.XI.VEPUHK',
  1401005: 'X06969.XI.VEPUHK',
  1401007: 'X06971.XI.VEPUHK',
  1101007: 'X00006.XI.VEPUHK',
  1101008: 'X00007.XI.VEPUHK',
  'XHKG-M.ES': 'X06966.XI.VEPUHK',
  'XHKG-G.ES': 'X06967.XI.VEPUHK',
}
