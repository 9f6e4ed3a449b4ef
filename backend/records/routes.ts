/*
 * Serves reading, adding, changing and removing a user's records through one path. The answer
 * function first matches the session's user with the ucode sent, then picks an operation by the
 * type parameter and runs it on the store. Refusals before that step carry an error_code, while
 * operations answer with a code of their own.
 */
import type { Guards } from '../account/guards'
import { accessTokenOf } from '../account/guards'
import type { Sessions } from '../account/sessions'
import { number, text, type Call, type Params } from '../http/call'
import type { Route } from '../http/routes'
import type { RecordFields, RecordStore } from './store'

type Operation = (store: RecordStore, ucode: string, pid: string, params: Params) => unknown

/** Only the fields that were sent. */
function fieldsOf(params: Params): RecordFields {
  const fields: RecordFields = {}
  // Presence decides here, so an empty name or value that was sent still overwrites the old one.
  // An empty sort or state counts as not sent.
  if ('name' in params) fields.name = text(params, 'name')
  if ('value' in params) fields.value = text(params, 'value')
  if (text(params, 'sort')) fields.sort = number(params, 'sort')
  if (text(params, 'state')) fields.state = number(params, 'state')
  return fields
}

const done = (data?: unknown) => ({ code: 200, message: 'ok', data })
const missing = { code: 404, message: 'no such record' }

/** Records come in no order that means anything: theirs is what "sort" says. */
const get: Operation = (store, ucode, pid) => done({ items: store.list(ucode, pid).reverse() })

const add: Operation = (store, ucode, pid, params) => {
  // Without a limit the count is unbounded. With a limit of 10, the tenth record is accepted and
  // the eleventh refused.
  const limit = number(params, 'limitCnt', Number.POSITIVE_INFINITY)
  if (store.list(ucode, pid).length >= limit) return { code: 409, message: '已达数量上限' }
  return done(store.add(ucode, pid, fieldsOf(params)))
}

/**
 * The store reports false when no record matches user, pid and id together, and that becomes the
 * 404.
 */
const update: Operation = (store, ucode, pid, params) =>
  store.update(ucode, pid, text(params, 'id'), fieldsOf(params)) ? done() : missing

const remove: Operation = (store, ucode, pid, params) =>
  store.remove(ucode, pid, text(params, 'id')) ? done() : missing

/** Two sets of codes are in use, by family. */
const operations: Record<string, Operation> = {
  1: get,
  2: remove,
  3: update,
  4: add,
  12: get,
  32: update,
  42: add,
}

export function recordRoutes(
  path: string,
  store: RecordStore,
  guards: Guards,
  sessions: Sessions,
): Route[] {
  function answer(call: Call) {
    const { params } = call
    const ucode = text(params, 'ucode')
    // Without a session the left side is undefined, which equals no text, so the request is
    // refused too.
    if (sessions.find(accessTokenOf(call))?.userId !== ucode) {
      return { error_code: 2, message: 'the records belong to another user' }
    }
    const operation = operations[text(params, 'type')]
    if (!operation) return { error_code: 1, message: `unknown type ${text(params, 'type')}` }
    return operation(store, ucode, text(params, 'pid'), params)
  }
  return [{ path, guard: guards.signed, answer }]
}
