import type { SnapshotRecord } from '@/contract/security'
import { logFailure } from '@/app_shell/utils/logFailure'
import { splitMarketCode } from '@/dictionaries/identity/category'
import { IsFutures } from '@/dictionaries/market/keyTests'
import { IsOption } from '@/dictionaries/market/recordTests'
import { isOlder } from '@/dictionaries/time/order'
import { liveRequests } from '../requests'
import { SNAPSHOTS } from '../types'
import { deliver, lastRecord, shownRecord, wantedKeys } from '../wantedCodes'
import { ofPresentDay } from './ofPresentDay'

/** The terms of a future or an option, which no push carries. */
const TERMS = [
  'underlying,exercise_date,exercise_price,contract_unit,contract_code,exercise_type,call_put',
  'start_trade_date,end_trade_date,expire_date,security_status_flag,trading_phase_code,money_type',
].join()

/** A price waits no longer than this for its contract's terms. */
const PATIENCE = 3_000
/** Terms that could not be had are asked for again after this time. */
const RETRY = 10_000

/** A connection to a quote server. */
export interface Source {
  isOver: () => boolean
}

/** So long, in ms, a new connection may be behind the one before it. */
const CATCHING_UP = 10_000

const known = new Map<string, SnapshotRecord>()

/** Contracts that have been asked for, with the pushes that wait; none wait any more where the answer is late. */
const asked = new Map<string, [SnapshotRecord, source: Source][] | undefined>()

/** Contracts to be asked for in one query. */
let unasked: string[] = []

function hasTerms(type = ''): boolean {
  const security = splitMarketCode(type)
  return IsFutures(security) || IsOption(security)
}

/** The connection that has brought what is shown, by code. */
const shownFrom = new Map<string, Source>()
/** What a connection that is behind has said last, by code. */
const behind = new Map<string, { source: Source; last: SnapshotRecord }>()

function take(key: string, snapshot: SnapshotRecord, source: Source) {
  behind.delete(key)
  shownFrom.set(key, source)
  deliver(SNAPSHOTS, key, ofPresentDay(snapshot))
}

function takeLater(key: string, last: SnapshotRecord, source: Source) {
  const before = behind.get(key)
  if (before?.source === source) return void (before.last = last)
  const own = { source, last }
  behind.set(key, own)
  setTimeout(() => {
    // A market reset may have cleared the code meanwhile.
    const isValid = behind.get(key) === own && !source.isOver() && shownRecord(SNAPSHOTS, key)
    if (isValid) take(key, own.last, source)
  }, CATCHING_UP)
}

/**
 * On one connection the later word counts, whatever its time: an offer is withdrawn, or a deal taken back, and the one
 * before it stands again. The next connection may be behind: at first, what is older there only confirms what is shown.
 */
function deliverNewest(key: string, snapshot: SnapshotRecord, source: Source) {
  const shown = shownRecord(SNAPSHOTS, key) as SnapshotRecord | undefined
  if (!shown || shownFrom.get(key) === source || !isOlder(snapshot, shown))
    return take(key, snapshot, source)
  takeLater(key, snapshot, source)
  if (!lastRecord(SNAPSHOTS, key)) deliver(SNAPSHOTS, key, shown)
}

function deliverWithTerms(key: string, snapshot: SnapshotRecord, source: Source) {
  const terms = known.get(key)
  for (const name in terms) if (!(name in snapshot)) snapshot[name] = terms[name]
  deliverNewest(key, snapshot, source)
}

function deliverWaiting(keys: string[]) {
  for (const key of keys) {
    const waiting = asked.get(key)
    asked.set(key, undefined)
    for (const [snapshot, source] of waiting ?? []) deliverWithTerms(key, snapshot, source)
  }
}

async function askForTerms() {
  const keys = unasked
  unasked = []
  const patience = setTimeout(deliverWaiting, PATIENCE, keys)
  try {
    const terms = await liveRequests().getReal({ en_prod_code: keys.join(), fields: TERMS })
    for (const key of keys) if (terms[key]) known.set(key, terms[key])
  } catch (error) {
    logFailure(`The terms of ${keys.join()} could not be read`, error)
  }
  clearTimeout(patience)
  deliverWaiting(keys)
  setTimeout(() => keys.forEach((key) => asked.delete(key)), RETRY)
}

/**
 * Hands a snapshot to those who want it; the pushes of a contract wait, in order, for its terms. `source`: the connection
 * that has brought it.
 */
export function deliverSnapshot(key: string, snapshot: SnapshotRecord, source: Source) {
  if (snapshot.hq_type_code && !lastRecord(SNAPSHOTS, key)) liveRequests().cacheHqTypeCode(snapshot)
  if (asked.has(key)) {
    const waiting = asked.get(key)
    if (waiting) waiting.push([snapshot, source])
    else deliverWithTerms(key, snapshot, source)
  } else if (known.has(key) || !hasTerms(snapshot.hq_type_code)) {
    deliverWithTerms(key, snapshot, source)
  } else {
    asked.set(key, [[snapshot, source]])
    if (!unasked.length) queueMicrotask(askForTerms)
    unasked.push(key)
  }
}

/** The first quotes of a new day come before the tables that tell of it: what they have left standing is cleared then. */
export function clearFormerDays() {
  for (const key of wantedKeys(SNAPSHOTS)) {
    const last = lastRecord(SNAPSHOTS, key) as SnapshotRecord | undefined
    const next = last && ofPresentDay(last)
    if (next && next !== last) deliver(SNAPSHOTS, key, next)
  }
}
