/*
 * Holds the files on offer and makes their content on request. Each entry pairs a name with a
 * writer that gets the market and the call's fields and returns the bytes; the address follows
 * from the name and from whether the file is signed. The large sample of deals is kept once made,
 * while the other files are written anew for each call.
 */
import type { Market } from '../market'
import { hash } from '../market/random'

export interface OfferedFile {
  name: string
  /** Only for a signed call. */
  isSigned?: boolean
  /** Bytes a second, where it comes slowly. */
  rate?: number
  /** `fields` come from the address or the body. */
  write: (market: Market, fields: Record<string, unknown>) => Buffer
}

/** A table as text, with the mark by which spreadsheet programs know the encoding. */
const csv = (lines: string[]) => Buffer.from(`\uFEFF${lines.join('\r\n')}\r\n`)

const DEALS = 400_000
const SESSION = 2 * 3600

/**
 * Spreads the deals evenly over the session, about 55 a second. Index 200,000 gives 34,200 + 3,600
 * seconds, which read as a moment of 1970 in UTC is 10:30:00.
 */
function dealLine(seed: number, index: number) {
  const second = 9.5 * 3600 + Math.floor((index / DEALS) * SESSION)
  const time = new Date(second * 1000).toISOString().slice(11, 19)
  const chance = hash(seed, index)
  const price = 20 + Math.sin(index / 30_000) / 2 + (chance % 3) / 100
  return `${index + 1},${time},${price.toFixed(2)},${((chance % 97) + 1) * 100},${'BS'[chance % 2]}`
}

/**
 * One buffer for each seed, as 400,000 lines take long to make. Its downloads share it, so nobody
 * may write into it.
 */
const dealsBySeed = new Map<number, Buffer>()

function sampleDeals({ universe }: Market) {
  const { seed } = universe.listedSoFar[0]!
  if (!dealsBySeed.has(seed)) {
    const lines = Array.from({ length: DEALS }, (_, index) => dealLine(seed, index))
    dealsBySeed.set(seed, csv(['序号,时间,价格,数量,方向', ...lines]))
  }
  return dealsBySeed.get(seed)!
}

const shareMarkets = ['XSHG.ESA', 'XSHG.KSH', 'XSHE.ESA', 'NEEQ.LXJJ']

const guide = [
  'Excel插件使用说明',
  '1. 安装插件后重新启动 Excel。',
  '2. 在功能区的 Devuzud 页签中点击“登录”，使用终端账号登录。',
  '3. 填入证券代码和市场，如 600000 和 XSHG，行情即实时更新。',
]

export const files = {
  guide: { name: 'Excel插件使用说明.txt', write: () => csv(guide) },
  deals: { name: '逐笔成交样本.csv', rate: 4_000_000, write: sampleDeals },
  /** `market` "XSHG" or "XSHE" keeps that exchange. */
  shares: {
    name: 'A股代码表.csv',
    isSigned: true,
    // Any other value of the field keeps the whole list. Either exchange also drops NEEQ.LXJJ.
    write: ({ universe }, { market }) =>
      csv([
        '代码,市场,名称',
        ...shareMarkets
          .filter((code) => (market !== 'XSHG' && market !== 'XSHE') || code.startsWith(market))
          .flatMap((code) => universe.ofMarket(code))
          .map((share) => `${share.code},${share.market},${share.name}`),
      ]),
  },
} satisfies Record<string, OfferedFile>

export const pathOf = ({ name, isSigned }: OfferedFile) =>
  `/files/${isSigned ? 'signed' : 'open'}/${name}`
