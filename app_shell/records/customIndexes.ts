import { shallowReactive } from 'vue'
import type { StockCodeKey } from '@/contract/security'
import type { UserDataRecord } from '@/contract/server'
import { IsCustomIndex } from '@/dictionaries/market/recordTests'
import { decodeBody, encodeBody } from './jsonBody'
import { recordsOf } from './recordsOf'
import { families } from './request'
import { tryWrite } from './tryWrite'

/** What the quote servers compute an index from, under the record's id. */
export interface CustomIndexRecord {
  /** Key texts. */
  prod_codes: string[]
  /** The weights: 1 equal, 2 by total, 3 by floating and 4 by free-float market value. */
  calc_type: number
  /** YYYYMMDD. */
  calc_base_date: string
  /** The most that one constituent weighs, as a fraction. */
  calc_weight_high: number
  /** The index's value on the base date; 1000 without it. */
  base_point?: number
  /** The watch list that the index was built from. */
  sector_id: string
}

export type CustomIndex = CustomIndexRecord & { id: string; name: string }

type Added = { success: true; data: string } | { success: false; errorMsg: string }

const indexesIn = (records: readonly UserDataRecord[]): CustomIndex[] =>
  records.flatMap((record) => {
    const body = decodeBody<CustomIndexRecord>(record)
    const isWhole = Array.isArray(body?.prod_codes)
    return isWhole ? { ...body, id: record.id, name: record.name } : []
  })

let kept: CustomIndex[] = []
const records = recordsOf(families.customIndexes, (stored) => (kept = indexesIn(stored)))
const deleted = shallowReactive(new Set<string>())

/** Whether an index was deleted since the start: a list that was handed over before still holds it. */
export const isDeletedIndex = (security: StockCodeKey) =>
  IsCustomIndex(security) && deleted.has(security.prod_code)

async function add(name: string, body: CustomIndexRecord): Promise<Added> {
  const data = await records.change(async (stored) => {
    const isTaken = indexesIn(stored.records).some((index) => index.name === name)
    return isTaken ? undefined : stored.add({ name, value: encodeBody(body) })
  })
  return data
    ? { success: true, data }
    : { success: false, errorMsg: '当前指数名称已经存在，请重新输入。' }
}

/** The indices that the user has built. A load that fails rejects, and what was kept stays. */
export const customIndexService = {
  get indexList() {
    return kept
  },

  async getIndex() {
    await records.load()
    return kept
  },

  addIndex: async (name: string, body: CustomIndexRecord): Promise<Added> =>
    (await tryWrite(() => add(name.replace(/\s/g, ''), body))) || {
      success: false,
      errorMsg: '操作失败',
    },

  deleteIndex: (id: string) =>
    tryWrite(async () => {
      await records.change((stored) => stored.delete(id))
      deleted.add(id)
      return true
    }),
}
