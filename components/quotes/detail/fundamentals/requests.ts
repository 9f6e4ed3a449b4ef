import { getGilCodeMap } from '@/app_shell/jumps/f9'
import { zuf } from '@/app_shell/zuf'
import type { StockCodeKey } from '@/contract/security'
import type { Figures } from '../figures/lines'

export const DataSet = { Summary: '1', Earnings: '2', Conversion: '5', Creation: '6' } as const

/** The figures of one data set; none where the service has none of the security. */
export async function figuresOf(
  security: StockCodeKey,
  InterType: (typeof DataSet)[keyof typeof DataSet],
): Promise<Figures> {
  // The fund tables know an exchange-traded fund as an open-end one.
  const GilCode =
    InterType === DataSet.Creation
      ? `${security.prod_code}.OF`
      : (await getGilCodeMap(security)).gilCode
  if (!GilCode) return {}
  const { success, code, data } = await zuf.api.fin.news.basicPanel({
    ApiName: 'FTFinaData',
    InterType,
    WriteType: 'json2',
    GilCode,
    Page: { PageNo: 1, PageSize: 100 },
    Compress: 'false',
  })
  if (success === '0') return {}
  if (code !== '200') throw new Error(`Data set ${InterType} was answered with ${code}`)
  const fields = Object.entries((data.rows[0] ?? {}) as Figures)
  return Object.fromEntries(fields.map(([name, value]) => [name.trim(), value]))
}

export interface BaseInfo {
  /** A company of Hong Kong. */
  hkFlag: boolean
  record: Figures
}

/** What a company does, and its ratios; of some nothing is known. */
export async function baseInfoOf(code: string): Promise<BaseInfo | undefined> {
  const { isStockFlag, getStockBaseInfo } = zuf.api.fin.news
  const { basicFlag, hkFlag } = (await isStockFlag(code)).data as Record<string, boolean>
  if (!basicFlag) return undefined
  return { hkFlag: !!hkFlag, record: ((await getStockBaseInfo(code)).data ?? {}) as Figures }
}
