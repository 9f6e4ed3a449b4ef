import { answerFrom, type AnswerTable } from '../runtime/bridge/answers'
import type { Member, Members } from '../runtime/bridge/members'

export interface Caller {
  call(target: string, args: unknown[]): Promise<unknown>
  notify(target: string, args: unknown[]): void
}

/** What the main process has told about answers that are known at once, by path. */
const copies = new Map<string, unknown>()

export const keepCopy = (path: string, value: unknown) => void copies.set(path, value)

/** Builds this page's view of a group of services. */
export function buildMembers<T extends object>(
  target: T,
  members: Members,
  path: string,
  caller: Caller,
): T {
  for (const [name, member] of Object.entries(members)) {
    const memberPath = path ? `${path}.${name}` : name
    if (member.kind === 'value') defineValue(target, name, memberPath, member.value, caller)
    else Object.assign(target, { [name]: build(member, memberPath, caller) })
  }
  return target
}

function build(member: Exclude<Member, { kind: 'value' }>, path: string, caller: Caller) {
  if (member.kind === 'group') return buildMembers({}, member.members, path, caller)
  if (member.kind === 'call') {
    const call = (...args: unknown[]) => caller.call(path, args)
    return member.members ? buildMembers(call, member.members, path, caller) : call
  }
  keepCopy(path, member.value)
  return member.kind === 'known'
    ? () => copies.get(path)
    : (key?: string) => answerFrom(copies.get(path) as AnswerTable, key)
}

/** A plain member: read from the copy, written to both sides. */
function defineValue(target: object, name: string, path: string, value: unknown, caller: Caller) {
  keepCopy(path, value)
  Object.defineProperty(target, name, {
    enumerable: true,
    configurable: true,
    get: () => copies.get(path),
    set(next: unknown) {
      keepCopy(path, next)
      caller.notify(`${path}=`, [next])
    },
  })
}
