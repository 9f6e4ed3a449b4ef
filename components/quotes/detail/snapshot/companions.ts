import type { SnapshotRecord, StockCodeKey } from '@/contract/security'
import { keyOf } from '@/dictionaries/identity/securities'
import { Category } from '@/dictionaries/market/productClasses'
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
  [Category.InterbankFx]: ['best'],
  [Category.FxSwap]: ['best'],
  [Category.RmbSpot]: ['best', 'parity'],
  [Category.CrossSpot]: ['best', 'parity'],
  [Category.BondForward]: ['settlement'],
  [Category.Gold]: ['best'],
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
