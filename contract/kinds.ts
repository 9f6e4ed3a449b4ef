/**
 * A page reaches a main-process service over the bridge, so a member can be one of four kinds, and its type says which:
 *
 * - a function that answers a promise: one call over the bridge; promises inside the answer settle when they are ready,
 *   and functions inside it are calls again;
 * - `Known`, `KnownBy` and plain values: answered at once in the page, from a copy that the bridge keeps current;
 * - a function among the arguments: it stays in the page and may be called any number of times, until the page goes;
 * - `Live`: an object that stays in the main process; its methods are calls again, its plain members copies.
 */
declare const kind: unique symbol

/** Answered at once from a copy. */
export interface Known<T> {
  (): T
  readonly [kind]: 'known'
}

/** As `Known`, with one answer for each value of a text argument. */
export interface KnownBy<T> {
  (key?: string): T
  readonly [kind]: 'known by'
}

/** An object that stays in the main process. */
export type Live<T extends object> = T & { readonly [kind]: 'live' }

declare const parsed: unique symbol

/** JSON text, with the type of what it parses to. */
export type JsonText<T> = string & { readonly [parsed]: T }

export const toJsonText = <T>(value: T) => JSON.stringify(value) as JsonText<T>

export const fromJsonText = <T>(text: JsonText<T>) => JSON.parse(text) as T

/** For what comes from a file or over the bridge, where a type promises nothing. */
export const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** A server's list without what is no record: one damaged member must not cost all the others. */
export function recordsIn<T>(list: readonly T[] | null | undefined): T[]
export function recordsIn<T = Record<string, unknown>>(list: unknown): T[]
export function recordsIn(list: unknown) {
  return Array.isArray(list) ? list.filter(isRecord) : []
}
