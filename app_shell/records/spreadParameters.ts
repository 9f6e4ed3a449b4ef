import { inTurn } from '../utils/inTurn'
import { type ArbitrageConfig, basisLegs } from './arbitrageConfig'
import { decodeBody, encodeBody } from './jsonBody'
import { families, recordsOf } from './request'
import { tryWrite } from './tryWrite'

const NAME = '价差分析'

export interface SpreadParamRecord {
  /** The id under which the quote servers compute the spread. Empty before the first write. */
  id: string
  name: string
  config: Partial<ArbitrageConfig>
}

type Config = SpreadParamRecord['config']

const records = recordsOf(families.spreadParameters)
let spreadParam: SpreadParamRecord = { id: '', name: NAME, config: { ...basisLegs } }
let isLoaded = false

async function getSpread() {
  const [stored] = (await records.get()).flatMap((record) => {
    const body = decodeBody<{ config?: Config; Config?: Config }>(record)
    const config = body?.config ?? body?.Config
    return config ? { id: String(record.id), name: NAME, config } : []
  })
  isLoaded = true
  return (spreadParam = stored ?? spreadParam)
}

async function save(config: Config, name: string) {
  // Unless it is known that there is no record, adding one might make a second.
  if (!isLoaded) await getSpread()
  const { id } = spreadParam
  const fields = { name, value: encodeBody({ id, name, config }) }
  if (id) await records.update(id, fields)
  spreadParam = { ...spreadParam, id: id || (await records.add(fields)), config }
  return spreadParam.id
}

/** The settings of the spread analysis, in one record. A load that fails rejects. */
export const spreadParamService = {
  getSpread,
  getData: () => spreadParam,
  /** Answers the record's id, or false. */
  updateSpread: inTurn((config: Config, name: string = NAME) => tryWrite(() => save(config, name))),

  delete: (id: string) =>
    tryWrite(async () => {
      await records.delete(id)
      if (spreadParam.id === id) spreadParam = { ...spreadParam, id: '' }
      return true
    }),
}
