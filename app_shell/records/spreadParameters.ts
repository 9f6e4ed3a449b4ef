import type { UserDataRecord } from '@/contract/server'
import { type ArbitrageConfig, basisLegs } from './arbitrageConfig'
import { decodeBody, encodeBody } from './jsonBody'
import { recordsOf } from './recordsOf'
import { families } from './request'
import { tryWrite } from './tryWrite'

const NAME = '价差分析'

export interface SpreadParamRecord {
  /** The id under which the quote servers compute the spread. Empty before the first write. */
  id: string
  name: string
  config: Partial<ArbitrageConfig>
}

type Config = SpreadParamRecord['config']

let spreadParam: SpreadParamRecord = { id: '', name: NAME, config: { ...basisLegs } }

const findParam = (records: readonly UserDataRecord[]): SpreadParamRecord | undefined =>
  records.flatMap((record) => {
    const body = decodeBody<{ config?: Config; Config?: Config }>(record)
    const config = body?.config ?? body?.Config
    return config ? { id: record.id, name: NAME, config } : []
  })[0]

const records = recordsOf(families.spreadParameters, (stored) => {
  spreadParam = findParam(stored) ?? { ...spreadParam, id: '' }
})

/** The settings of the spread analysis, in one record. A load that fails rejects. */
export const spreadParamService = {
  async getSpread() {
    await records.load()
    return spreadParam
  },
  getData: () => spreadParam,
  /** Answers the record's id, or false. */
  updateSpread: (config: Config, name: string = NAME) =>
    tryWrite(() =>
      records.change(async (stored) => {
        const id = findParam(stored.records)?.id ?? ''
        const fields = { name, value: encodeBody({ id, name, config }) }
        if (!id) return stored.add(fields)
        await stored.update(id, () => fields)
        return id
      }),
    ),

  delete: (id: string) =>
    tryWrite(async () => {
      await records.change((stored) => stored.delete(id))
      return true
    }),
}
