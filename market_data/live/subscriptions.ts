import type { SnapshotRecord } from '@/contract/security'
import { guarded, Subscriber, type Receive, type Take } from './delivery'
import { queryFundQuotes } from './queries/fundQuotes'
import { queryFundValues } from './queries/fundValues'
import { inBackground } from './requests'
import { handleCode } from './snapshot/handleCode'
import { ask, isPushed, release } from './sources'
import {
  SNAPSHOTS,
  type QueryRecord,
  type Slots,
  type SubscribeOptions,
  type SubscriptionFunction,
  type UnsubscribeOptions,
} from './types'
import { lastRecord, leave, want } from './wantedCodes'

/** A tab that is left and entered again within this time costs no frame. */
const RELEASE_DELAY = 1_000

/** Snapshots are filed under today's names of the markets, everything else as the caller writes it. */
export const keyFor = (funcid: SubscriptionFunction, code: string) =>
  funcid === SNAPSHOTS ? handleCode(code).join('.') : code

export const isFund = (code: string) => code.endsWith('.OF')

/** Open-end funds are asked for once: nothing is pushed of them, and there is nothing to give back. */
function askForFunds(codes: string[], isExcel: boolean | undefined, take: Take) {
  const funds = codes.filter(isFund)
  if (funds.length) inBackground(queryFundQuotes(funds, take))
  const valued = isExcel ? codes.filter((code) => code.endsWith('.QPLRVT')) : []
  const asFunds = valued.map((code) => `${code.split('.')[0]}.OF`)
  if (asFunds.length) inBackground(queryFundValues(asFunds, take))
}

export interface Subscription {
  /** The subscription's number, by code. */
  slots: Slots
  /** Hands over at once what would come with the next frame. */
  deliver(): void
  close(immediate?: boolean): void
}

/** Has some codes pushed to the receiver; what is known of them already comes first. */
export function openSubscription(
  options: SubscribeOptions,
  receive: Receive,
  { onSent, onReturn }: { onSent?: () => void; onReturn?: () => void } = {},
): Subscription {
  const { data, funcid = SNAPSHOTS, isExcel, http: isQuery } = options
  const subscriber = new Subscriber(receive, { onReturn, rateTypes: options.premium_query_type })
  const codes = isQuery ? [options.code!] : (data as string[])
  if (isPushed(funcid)) askForFunds(codes, isExcel, subscriber.add.bind(subscriber))

  const listed = isPushed(funcid) ? codes.filter((code) => !isFund(code)) : codes
  const keys = listed.map((code) => keyFor(funcid, code))
  const toAsk = keys.filter((key) => {
    const last = isQuery ? undefined : lastRecord(funcid, key)
    if (last) subscriber.add(key, last)
    const isNew = want(funcid, key, subscriber, isQuery ? (data[0] as QueryRecord) : undefined)
    return isNew || isQuery || !isPushed(funcid)
  })
  if (toAsk.length) ask(funcid, toAsk, onSent)
  else if (onSent) queueMicrotask(onSent)

  return {
    slots: Object.fromEntries(listed.map((code) => [code, subscriber.id])),
    deliver: () => subscriber.deliver(),
    close(immediate) {
      subscriber.close()
      const leaving = keys.map((key) => ({ key, subId: subscriber.id }))
      giveBack(funcid, leaving, immediate)
    },
  }
}

function giveBack(
  funcid: SubscriptionFunction,
  leaving: { key: string; subId: number }[],
  immediate = false,
) {
  const forget = leave(funcid, leaving)
  const tellServers = () => release(funcid, forget())
  if (immediate) tellServers()
  else setTimeout(tellServers, RELEASE_DELAY)
}

/** Hands the callback every record of some codes, and answers the number that each code is given back with. */
export async function subscribe<T extends object = SnapshotRecord>(
  options: SubscribeOptions,
  callback: (record: T) => void,
  onSent?: () => void,
): Promise<Slots> {
  const receive: Receive = (records) => {
    for (const record of records) guarded(() => callback(record as T))
  }
  const subscription = openSubscription(options, receive, { onSent })
  subscription.deliver()
  return subscription.slots
}

export function unSubscribe({ data, funcid = SNAPSHOTS, immediate }: UnsubscribeOptions) {
  if (!data.length) return
  const leaving = data.map(({ code, subId }) => ({ key: keyFor(funcid, code), subId }))
  giveBack(funcid, leaving, immediate)
}
