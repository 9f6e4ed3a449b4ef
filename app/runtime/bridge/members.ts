import type { Known, KnownBy, Live } from '@/contract/kinds'
import { answerFrom, type AnswerTable } from './answers'

/** What a page needs to build one member of a service: nothing of it is called to find that out. */
export type Member =
  | { kind: 'call'; members?: Members }
  | { kind: 'value'; value?: unknown }
  | { kind: 'known'; value?: unknown }
  | { kind: 'knownBy'; value: AnswerTable }
  | { kind: 'group'; members: Members }

export type Members = Record<string, Member>

interface Answer {
  kind: 'known' | 'knownBy'
  read(): unknown
  /** Where pages find the answer, once they were told. */
  path?: string
}

const answers = new WeakMap<object, Answer>()
/** Answers by the path under which pages find them. */
const answersByPath = new Map<string, Answer>()
const lives = new WeakSet()
const listeners = new Set<(path: string, value: unknown) => void>()

/** Calls back whenever an answer that pages keep a copy of has changed. */
export const onAnswerChange = (listener: (path: string, value: unknown) => void) =>
  void listeners.add(listener)

function file(kind: Answer['kind'], answer: object, read: () => unknown) {
  const filed: Answer = { kind, read }
  answers.set(answer, filed)
  return () => {
    if (filed.path) for (const listener of listeners) listener(filed.path, read())
  }
}

/** Every answer that pages keep a copy of, with what it is now. */
export const currentAnswers = () =>
  [...answersByPath].map(([path, { read }]) => [path, read()] as const)

/** An answer that every page has at once, and the way to change it. */
export function known<T>(value: T): [answer: Known<T>, set: (value: T) => void] {
  const answer = (() => value) as Known<T>
  const announce = file('known', answer, answer)
  return [
    answer,
    (next) => {
      value = next
      announce()
    },
  ]
}

/** A known answer for each key, and how to set them all. */
export function knownBy<T>(
  table: AnswerTable,
): [answer: KnownBy<T>, set: (table: AnswerTable) => void] {
  const answer = ((key?: string) => answerFrom(table, key)) as KnownBy<T>
  const announce = file('knownBy', answer, () => table)
  return [
    answer,
    (next) => {
      table = next
      announce()
    },
  ]
}

/** Marks an object as one that stays here: pages get a stand-in for it. */
export function live<T extends object>(object: T): Live<T> {
  lives.add(object)
  return object as Live<T>
}

export const isLive = (value: object) => lives.has(value)

export function describe(member: unknown, path: string): Member {
  if (typeof member === 'function') {
    const answer = answers.get(member)
    if (answer) {
      answer.path = path
      answersByPath.set(path, answer)
      return { kind: answer.kind, value: answer.read() } as Member
    }
    const members = describeMembers(member, path)
    return Object.keys(members).length ? { kind: 'call', members } : { kind: 'call' }
  }
  if (typeof member === 'object' && member !== null && holdsCalls(member))
    return { kind: 'group', members: describeMembers(member, path) }
  return { kind: 'value', value: member }
}

export const describeMembers = (object: object, path: string): Members =>
  Object.fromEntries(
    Object.entries(object).map(([name, member]) => [name, describe(member, `${path}.${name}`)]),
  )

const holdsCalls = (object: object) =>
  !Array.isArray(object) && Object.values(object).some((member) => typeof member === 'function')
