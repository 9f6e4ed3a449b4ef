import type { SnapshotRecord, StockCodeKey } from '@/contract/security'
import { keyOf } from '@/dictionaries/identity/securities'
import { categoryOf, companionKey } from '../security'

/** Records that know what a security's own does not. */
export interface Companions {
  /** The best quotes, which give the spread. */
  best?: SnapshotRecord
  /** The central parity of the day. */
  parity?: SnapshotRecord
  settlement?: SnapshotRecord
}

const endings = { best: '.Q', parity: '.CPR', settlement: '.S' } as const

const companionsByCategory: Readonly<Partial<Record<number, readonly (keyof Companions)[]>>> = {
  7000: ['best'],
  7020: ['best'],
  7060: ['best', 'parity'],
  7070: ['best', 'parity'],
  8040: ['settlement'],
  13000: ['best'],
}

const companionsOf = (security: StockCodeKey) =>
  (companionsByCategory[categoryOf(security)] ?? []).map(
    (name) => [name, companionKey(security, endings[name])] as const,
  )

/** All keys to subscribe for a security's figures, its own first. */
export const keysWithCompanions = (security: StockCodeKey) => [
  keyOf(security),
  ...companionsOf(security).map(([, key]) => key),
]

export const readCompanions = (
  security: StockCodeKey,
  get: (key: string) => SnapshotRecord | undefined,
): Companions =>
  Object.fromEntries(companionsOf(security).map(([name, key]) => [name, get(key)] as const))
