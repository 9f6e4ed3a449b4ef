import type { SnapshotRecord } from '@/contract/security'
import type { FieldsTable } from '@/contract/server'
import { groupBy } from '@/dictionaries/groupBy'
import { marketOfKey } from '@/dictionaries/market/codesOf'
import { groupByQuoteServer } from '@/dictionaries/requests/quoteServers'
import { hqDataGet, type RequestParameters } from '../http/client'
import type { Silence } from '../live/requests'
import { ofPresentDay } from '../live/snapshot/ofPresentDay'
import { parseSnapshot } from '../live/snapshot/parseSnapshot'
import { getQuoteServers } from '../servers'
import { isRefusal, nameRefusal } from './refused'

/** Users' own indices are quoted apart from the markets'. */
const pathOf = (key: string) =>
  marketOfKey(key) === 'XUDQ-I' ? '/quote/qsp/qsp_index_snapshot' : '/quote/v1/real'

type Records = Record<string, SnapshotRecord>

/** Servers refuse long addresses. */
const CODES_A_REQUEST = 200

const inPieces = (keys: string[], size: number) =>
  Array.from({ length: Math.ceil(keys.length / size) }, (_, i) =>
    keys.slice(i * size, (i + 1) * size),
  )

/** Sends the requests for some securities, by server and kind. */
function ask(keys: readonly string[], parameters: RequestParameters, size: number) {
  const servers = groupByQuoteServer(getQuoteServers(), keys.map(marketOfKey))
  const requests = servers.flatMap(({ marketListIndex }) => {
    const own = marketListIndex.map((index) => keys[index]!)
    return [...groupBy(own, pathOf)].flatMap(([path, group]) =>
      inPieces(group, size).map((piece) => [path, piece] as const),
    )
  })
  return requests.map(async ([path, group]): Promise<Records> => {
    const query = { ...parameters, en_prod_code: group.join(',') }
    const reply = await hqDataGet<{ data: { snapshot: FieldsTable } }>(path, query)
    const records = parseSnapshot(reply.data.snapshot)
    for (const [key, record] of Object.entries(records)) records[key] = ofPresentDay(record)
    return records
  })
}

const joined = async (answers: Promise<Records>[]) =>
  Object.assign({}, ...(await Promise.all(answers))) as Records

/** A request that fails leaves its securities out. */
export async function getReal(parameters: {
  en_prod_code: string
  fields?: string
}): Promise<Records> {
  const answers = ask(parameters.en_prod_code.split(','), parameters, CODES_A_REQUEST)
  return joined(answers.map((answer) => answer.catch(() => ({}))))
}

/** Quotes for what computes with all of them: one failed request fails all. Codes of options are twice as long. */
export const getAllReal = (keys: readonly string[], fields: string, handle?: AbortController) =>
  joined(ask(keys, { fields, __abortController__: handle }, CODES_A_REQUEST / 2)).catch(nameRefusal)

/** Why no quotes of some securities come, if the servers can tell. */
export async function whySilent(keys: readonly string[]): Promise<Silence | undefined> {
  try {
    const known = await getAllReal(keys, 'hq_type_code')
    return Object.keys(known).length ? undefined : 'unknown'
  } catch (error) {
    if (isRefusal(error)) return 'refused'
    throw error
  }
}
