import { isRecord, recordsIn } from '@/contract/kinds'
import type { UserDataRecord } from '@/contract/server'
import { addressIn } from '@/contract/servers'
import { readServerList } from '../network/serverList'
import { findSignIn } from '../network/signIn'
import { base64Decode } from '../utils/base64Utils'
import { untilLoaded } from '../utils/untilLoaded'

/** The families of a user's own records. */
export const families = {
  watchLists: { pid: '10003' },
  favorites: { pid: '220001' },
  boardLayouts: { pid: '280201' },
  customIndexes: { pid: '280301', limitCnt: 20, state: 1, newer: true },
  spreadParameters: { pid: '280302', limitCnt: 10, newer: true },
  arbitrageTemplates: { pid: '280303', limitCnt: 20, newer: true },
  priceAlerts: { pid: '280304', limitCnt: 99999, state: 1, newer: true },
} satisfies Record<string, Family>

interface Family {
  pid: string
  /** The most records that a user may keep. */
  limitCnt?: number
  state?: number
  /** The newer families have codes of their own for the same operations. */
  newer?: boolean
}

const operations = {
  get: { older: 1, newer: 12 },
  delete: { older: 2, newer: 2 },
  update: { older: 3, newer: 32 },
  add: { older: 4, newer: 42 },
}

interface RecordReply<Data> {
  code: number
  data: Data
}

type Post = <Reply>(address: string, fields: Record<string, unknown>) => Promise<Reply>

let post: Post = () => Promise.reject(new Error('The page has no requests yet'))

/** The page's signed request for forms, handed over by whoever has it. */
export const provideRecordPost = (request: Post) => void (post = request)

async function readService() {
  const address = addressIn(await readServerList(), 'User')
  const user = await findSignIn()
  if (!address || !user) throw new Error('The user records need a sign-in and their server')
  return { address, ucode: user.userInfo.userId }
}

/** Address and user stay the same for as long as the page lives. */
const findService = untilLoaded(readService)

async function send<Data>(
  { pid, limitCnt, state, newer }: Family,
  operation: keyof typeof operations,
  fields: Record<string, unknown> = {},
): Promise<Data> {
  const { address, ucode } = await findService()
  const type = operations[operation][newer ? 'newer' : 'older']
  const reply = await post<RecordReply<Data>>(address, {
    pid,
    ucode,
    type,
    ...(limitCnt && { limitCnt }),
    ...(state && { state }),
    ...fields,
  })
  if (reply.code !== 200) throw new Error(`The user records refused to ${operation} ${pid}`)
  return reply.data
}

/** Every stored value is a list of ids or a JSON text: in brackets, both are JSON. */
function isReadable(value: string) {
  try {
    return (JSON.parse(`[${base64Decode(value)}]`) as unknown[]).length > 0
  } catch {
    return false
  }
}

const isWhole = (record: unknown) =>
  isRecord(record) && record.name !== undefined && isReadable(record.value as string)

/** The records of one family. Ids are texts: they have more digits than a number holds. */
export function recordsOf(family: Family) {
  /** The ids of all records that the page has heard of. */
  const known = new Set<string>()

  async function list() {
    const { items } = (await send<{ items?: unknown } | null>(family, 'get')) ?? {}
    const records = recordsIn<UserDataRecord>(items).filter(({ id }) => id)
    if (!Array.isArray(items) || (items.length && !records.length))
      throw new Error(`The user records answered no list of ${family.pid}`)
    return { records, isComplete: items.length > 0 && items.every(isWhole) }
  }

  /**
   * Whoever finds nothing stored will write there. So no single answer is believed that something is missing, such as
   * a record or its value: it is missing when the next one lacks it, too. A damaged record is passed over.
   */
  async function get(): Promise<UserDataRecord[]> {
    const found = new Map<string, UserDataRecord>()
    for (const isLast of [false, true]) {
      const { records, isComplete } = await list()
      for (const record of records) {
        const id = String(record.id)
        if (!isWhole(found.get(id))) found.set(id, { ...record, id })
        known.add(id)
      }
      if (isComplete || isLast) break
    }
    return [...found.values()]
  }

  /** What the records are after a write whose answer was lost: the service may have done it all the same. */
  const lookAfter = (error: unknown) =>
    get().catch(() => {
      throw error
    })

  return {
    get,

    /** Answers the new record's id. A second try would make a second record, and hide one of them. */
    async add(fields: Partial<UserDataRecord>): Promise<string> {
      const earlier = new Set(known)
      try {
        const id = await send<unknown>(family, 'add', fields)
        if (!id || typeof id === 'object') throw new Error(`No id for the new ${family.pid}`)
        known.add(String(id))
        return String(id)
      } catch (error) {
        const { name = '', value = '' } = fields
        const added = (await lookAfter(error)).find(
          (record) =>
            !earlier.has(record.id) && record.name === name && (record.value ?? '') === value,
        )
        if (!added) throw error
        return added.id
      }
    },

    /** Fields that are left out stay as they are. */
    update: (id: string, fields: Partial<UserDataRecord>) =>
      send<unknown>(family, 'update', { id, ...fields }),

    async delete(id: string) {
      try {
        await send(family, 'delete', { id })
      } catch (error) {
        if ((await lookAfter(error)).some((record) => record.id === id)) throw error
      }
    },
  }
}
