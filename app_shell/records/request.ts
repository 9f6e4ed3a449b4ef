import { isRecord } from '@/contract/kinds'
import type { UserDataRecord } from '@/contract/server'
import { addressIn } from '@/contract/servers'
import { readServerList } from '../network/serverList'
import { findSignIn } from '../network/signIn'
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

/** The records of one family. Ids are texts: they have more digits than a number holds. */
export const recordsOf = (family: Family) => ({
  /** Passes over a damaged record. An answer without a list fails: who took it for an empty one would write anew. */
  async get() {
    const { items = [] } = await send<{ items?: UserDataRecord[] }>(family, 'get')
    return items.filter(isRecord)
  },
  /** Answers the new record's id. */
  add: async (fields: Partial<UserDataRecord>) => String(await send(family, 'add', fields)),
  /** Fields that are left out stay as they are. */
  update: (id: string, fields: Partial<UserDataRecord>) =>
    send<unknown>(family, 'update', { id, ...fields }),
  delete: (id: string) => send<unknown>(family, 'delete', { id }),
})
