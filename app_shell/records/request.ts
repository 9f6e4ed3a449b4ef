import { isRecord } from '@/contract/kinds'
import { addressIn } from '@/contract/servers'
import { readServerList } from '../network/serverList'
import { findSignIn } from '../network/signIn'
import { untilLoaded } from '../utils/untilLoaded'
import { Refusal } from './refusal'

/** The families of a user's own records. */
export const families = {
  watchLists: { pid: '10003', newId: '0' },
  favorites: { pid: '220001' },
  boardLayouts: { pid: '280201', hasUniqueNames: true },
  customIndexes: { pid: '280301', limitCnt: 20, state: 1, newer: true },
  spreadParameters: { pid: '280302', limitCnt: 10, newer: true, hasUniqueNames: true },
  arbitrageTemplates: { pid: '280303', limitCnt: 20, newer: true, isNameless: true },
  priceAlerts: { pid: '280304', limitCnt: 99999, state: 1, newer: true },
} satisfies Record<string, Family>

export interface Family {
  pid: string
  /** What stands for the id of a record that is still to be made. */
  newId?: string
  /** The most records that a user may keep. */
  limitCnt?: number
  state?: number
  /** Its values are plain texts; those of others are in base 64. */
  isPlain?: boolean
  /** Its records have no names. */
  isNameless?: boolean
  /** Two records of one name are the same, made at two terminals. */
  hasUniqueNames?: boolean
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
  error_code?: number
  data: Data
}

/** A write is sent once, whatever becomes of its connection. */
type Post = <Reply>(
  address: string,
  fields: Record<string, unknown>,
  isWrite: boolean,
) => Promise<Reply>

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

/** A request also fails with the reply of a server that has refused it. */
function refusedReply(failure: unknown) {
  if (isRecord(failure) && 'error_code' in failure) return failure as unknown as RecordReply<never>
  throw failure
}

/** Answers what the service does: anything but its consent is a failure. */
export async function send<Data>(
  { pid, newId, limitCnt, state, newer }: Family,
  operation: keyof typeof operations,
  fields: Record<string, unknown> = {},
): Promise<Data> {
  const { address, ucode } = await findService()
  const type = operations[operation][newer ? 'newer' : 'older']
  const form = {
    pid,
    ucode,
    type,
    ...(limitCnt && { limitCnt }),
    ...(state && { state }),
    ...(newId && operation === 'add' && { id: newId }),
    ...fields,
  }
  const isWrite = operation !== 'get'
  const reply = await post<RecordReply<Data>>(address, form, isWrite).catch(refusedReply)
  if (reply.code !== 200)
    throw new Refusal(`The user records refused to ${operation} ${pid}`, reply.error_code)
  return reply.data
}
