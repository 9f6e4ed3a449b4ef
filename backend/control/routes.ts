import type { Accounts } from '../account/accounts'
import { sealEnvelope, type ServiceKey } from '../account/secrets'
import type { EndReason, Sessions } from '../account/sessions'
import { list, number, text, type Params } from '../http/call'
import type { Guard, Route } from '../http/routes'
import type { Market } from '../market'
import { dayOfDate } from '../market/time/calendar'
import type { Rights } from '../quote/rights'
import { controlKey } from './key'
import type { createTroubles, Trouble } from './trouble'

export interface Controlled {
  market: Market
  rights: Rights
  accounts: Accounts
  sessions: Sessions
  key: ServiceKey
  vector: string
  pictures: Map<string, { picCode: string; picData: string }>
  troubles: ReturnType<typeof createTroubles>
  /** Ends the connections of a kind; answers how many there were. */
  drop: Record<string, () => number>
  announceReset: (markets: string[]) => void
  changeCodeTable: (params: Params) => unknown
  notify: (title: string, description: string) => number
}

/** YYYYMMDDHHMMSS → market time */
function timeOf(stamp: number): number {
  const clock = stamp % 1_000_000
  const seconds =
    Math.floor(clock / 10_000) * 3600 + (Math.floor(clock / 100) % 100) * 60 + (clock % 100)
  return dayOfDate(Math.floor(stamp / 1_000_000)) * 86_400_000 + seconds * 1000
}

function namedUser(accounts: Accounts, params: Params) {
  const user = accounts.findUser(text(params, 'loginName'))
  if (!user) throw new Error(`no account ${text(params, 'loginName')}`)
  return user
}

type Control = (controlled: Controlled, params: Params) => unknown

/** What each control does; all of them take their fields from the address or the body. */
const controls: Record<string, Control> = {
  /** `time` YYYYMMDDHHMMSS, `speed`: market seconds a second, 0 stops. Without either it only tells. */
  clock({ market: { clock } }, params) {
    const [time, speed] = [number(params, 'time'), number(params, 'speed', clock.speed)]
    if (time || speed !== clock.speed) clock.set(time ? timeOf(time) : clock.now())
    clock.speed = speed
    return { now: new Date(clock.now()).toISOString().slice(0, 19), speed: clock.speed }
  },

  /** `code` "600519.XSHG", `price`: trades there from now on. */
  price({ market }, params) {
    const security = market.universe.find(text(params, 'code'))
    if (!security) throw new Error(`no security ${text(params, 'code')}`)
    const price = number(params, 'price', NaN)
    if (!Number.isFinite(price)) throw new Error('no price')
    market.setPrice(security, price)
    return { code: text(params, 'code'), price }
  },

  /** `market` "XBMM" or one list of it, "XBMM.SIRS.C": refuses it. Without one all are allowed again. */
  rights({ rights: { refused } }, params) {
    const markets = list(params, 'market')
    if (!markets.length) refused.clear()
    for (const market of markets) refused.add(market)
    return { refused: [...refused] }
  },

  /**
   * `path`, `kind` fail, odd, silence, late, held, cut, halted or noRange, `reply` JSON text for odd, `delay` ms, `times`,
   * `type` of a user record's operation.
   * Without a path all trouble ends.
   */
  trouble({ troubles: { troubles } }, params) {
    const path = text(params, 'path')
    if (!path) return troubles.splice(0)
    const kind = (text(params, 'kind') || 'fail') as Trouble['kind']
    const times = number(params, 'times') || undefined
    const reply: unknown = JSON.parse(text(params, 'reply') || 'null')
    const type = text(params, 'type')
    troubles.push({ path, type, kind, reply, delay: number(params, 'delay', 3000), times })
    return troubles
  },

  /** Answers the calls that are held. */
  release: ({ troubles }) => ({ released: troubles.release() }),

  /** The calls so far, `path` for those below an address; `clear` forgets them. */
  log({ troubles: { log } }, params) {
    const found = log.filter((call) => call.path.startsWith(text(params, 'path')))
    if (text(params, 'clear')) log.length = 0
    return found
  },

  /** `socket` quotes, notices or signOut: ends those connections. */
  drop({ drop }, params) {
    const end = drop[text(params, 'socket') || 'quotes']
    if (!end) throw new Error(`no such socket; there are ${Object.keys(drop).join(', ')}`)
    return { dropped: end() }
  },

  /** `markets` joined by ",": announces their new day. */
  reset({ announceReset }, params) {
    const markets = list(params, 'markets')
    announceReset(markets.length ? markets : ['XSHG', 'XSHE'])
    return { markets }
  },

  /** `action` rename, add or remove, `code`, `name`: changes the files of the code table; damage spoils the next ones. */
  security: ({ changeCodeTable }, params) => changeCodeTable(params),

  /** `loginName`; `reason` CK0001 another device, CK0002 a new password. */
  signout({ accounts, sessions }, params) {
    const user = namedUser(accounts, params)
    sessions.endOthers(user.userId, (text(params, 'reason') || 'CK0001') as EndReason)
    return { loginName: user.mobile }
  },

  /** `loginName`: a ticket as a portal would make it, and the route that signs in with it. */
  sso({ accounts, key, vector }, params) {
    const ticket = accounts.issueTicket(namedUser(accounts, params))
    const envelope = sealEnvelope(key.rsakey, vector, { ticket, platformType: 'SSO' })
    return { ...envelope, route: `/sso?${new URLSearchParams(envelope)}` }
  },

  /** All access tokens run out now. */
  expire({ sessions }) {
    sessions.expireAccessTokens()
    return {}
  },

  /** `title`, `description`: a notice for every terminal. */
  notice: ({ notify }, params) => ({
    sent: notify(text(params, 'title') || '系统通知', text(params, 'description')),
  }),

  /** `type` 1 sign-in banner, 2 exit picture; `data` an image as a data address, none takes it away. */
  picture({ pictures }, params) {
    const type = text(params, 'type') || '1'
    const picData = text(params, 'data')
    if (picData) pictures.set(type, { picCode: `P${Date.now()}`, picData })
    else pictures.delete(type)
    return { pictures: [...pictures.keys()] }
  },

  /** The verification codes that were sent, by their receivers. */
  codes: ({ accounts }) => Object.fromEntries(accounts.codes),
}

const requireKey: Guard = ({ params }) =>
  text(params, 'key') === controlKey
    ? undefined
    : { error_code: 403, error_info: 'the controls need the key in DEVUZUD_CONTROL_KEY' }

export const controlRoutes = (controlled: Controlled): Route[] =>
  Object.entries(controls).map(([name, control]) => ({
    path: `/control/${name}`,
    guard: requireKey,
    answer: ({ params }) => control(controlled, params),
  }))
