/*
 * Turns dialogs that the host shows into promises, and remembers the user's answer to the one
 * permission that is supported. `authorize` reads the stored status, asks only if there is none,
 * and stores whatever has changed.
 */
import type { AppletDialog } from '@/contract/services/applet'
import { zuf } from '../core'
import { ok } from './messages'

type Show = ((dialog: AppletDialog) => void) | undefined

/**
 * Settles with what the host passes to `_click`. Without a `show` callback nothing ever clicks,
 * and the promise stays pending.
 */
const ask = (show: Show, dialog: object) =>
  new Promise<boolean>((_click) => show?.({ ...dialog, _click }))

export async function confirm(show: Show, dialog: object) {
  const isConfirmed = await ask(show, dialog)
  return ok({ confirm: isConfirmed, cancel: !isConfirmed })
}

const Status = {
  Allowed: 0,
  Refused: 1,
  Unsupported: 2,
  JustAllowed: 3,
  JustRefused: 4,
  NeverAsked: 5,
} as const

/** An answer is news only once. */
const settled = new Map<number, number>([
  [Status.JustAllowed, Status.Allowed],
  [Status.JustRefused, Status.Refused],
])

/**
 * Nothing stored reads as "", which is no JSON, so it ends in the catch like damaged text does:
 * the user is asked again.
 */
async function readStatus(scope: string): Promise<number> {
  try {
    return JSON.parse((await zuf.storage.get(scope)) ?? '').status ?? Status.NeverAsked
  } catch {
    return Status.NeverAsked
  }
}

/** Asks the user for a permission the first time, and answers its status. */
export async function authorize(show: Show, request: { scope: string }) {
  if (request.scope !== 'scope.userInfo') return Status.Unsupported
  const before = await readStatus(request.scope)
  // A first refusal answers 4 and stores it. The next call finds 4, answers 1 and stores that;
  // from then on 1 stays and nothing is written.
  let status = settled.get(before) ?? before
  if (before === Status.NeverAsked) {
    const isAllowed = await ask(show, {
      ...request,
      title: '提示',
      content: '是否允许获取用户信息',
    })
    status = isAllowed ? Status.JustAllowed : Status.JustRefused
  }
  if (status !== before) await zuf.storage.set(request.scope, JSON.stringify({ status }))
  return status
}
