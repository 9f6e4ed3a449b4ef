import type { SnapshotRecord } from '@/contract/security'
import type { FieldsTable } from '@/contract/server'
import { marketOfKey } from '@/dictionaries/market/codesOf'
import { groupByQuoteServer } from '@/dictionaries/requests/quoteServers'
import { hqDataGet } from '../http/client'
import { parseSnapshot } from '../live/snapshot/parseSnapshot'
import { getQuoteServers } from '../servers'

/** Users' own indices are quoted apart from the markets'. */
const pathOf = (key: string) =>
  marketOfKey(key) === 'XUDQ-I' ? '/quote/qsp/qsp_index_snapshot' : '/quote/v1/real'

type Records = Record<string, SnapshotRecord>

/** Servers refuse long addresses. */
const CODES_A_REQUEST = 200

const inPieces = (keys: string[]) =>
  Array.from({ length: Math.ceil(keys.length / CODES_A_REQUEST) }, (_, i) =>
    keys.slice(i * CODES_A_REQUEST, (i + 1) * CODES_A_REQUEST),
  )

/** Requests by server and kind; one that fails leaves its securities out. */
export async function getReal(parameters: {
  en_prod_code: string
  fields?: string
}): Promise<Records> {
  const keys = parameters.en_prod_code.split(',')
  const servers = groupByQuoteServer(getQuoteServers(), keys.map(marketOfKey))
  const requests = servers.flatMap(({ marketListIndex }) => {
    const byPath = new Map<string, string[]>()
    for (const place of marketListIndex) {
      const key = keys[place]!
      byPath.set(pathOf(key), [...(byPath.get(pathOf(key)) ?? []), key])
    }
    return [...byPath].flatMap(([path, own]) =>
      inPieces(own).map((piece) => [path, piece] as const),
    )
  })
  const answers = await Promise.all(
    requests.map(async ([path, group]): Promise<Records> => {
      const query = { ...parameters, en_prod_code: group.join(',') }
      try {
        const reply = await hqDataGet<{ data: { snapshot: FieldsTable } }>(path, query)
        return parseSnapshot(reply.data.snapshot)
      } catch {
        return {}
      }
    }),
  )
  return Object.assign({}, ...answers) as Records
}
