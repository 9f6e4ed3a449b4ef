import { kinds, type Kind, type KindName } from '../kinds'
import type { Security } from '../security'

/** What a list must say about a security; the rest follows from its seed. */
export interface Draft {
  code: string
  market: string
  type: string
  name: string
  kind: KindName
  /** Changes to the kind's numbers. */
  traits?: Partial<Kind>
  /** The same by the day, where it trades in another way as time goes by. */
  traitsOn?: (day: number) => Partial<Kind> | undefined
  base: number
  category: number
  gilCode?: string
  id?: string
  shares?: number
  industry?: number
  region?: number
  concepts?: number[]
  listed?: number
  marker?: bigint
  underlying?: string
  expiry?: number
  strike?: number
  call?: boolean
  parts?: Security['parts']
  bond?: Security['bond']
  fund?: Security['fund']
}

/** Lines of fields parted by blanks; a name may not hold any. */
export const readRows = (text: string): string[][] =>
  text
    .trim()
    .split('\n')
    .map((line) => line.trim().split(/\s+/))

/** The traits of what trades in steps, from one as it is written: "0.02" has two decimals. */
export const steppedBy = (tick: string) => ({
  tick: Number(tick),
  decimals: tick.split('.')[1]?.length ?? 0,
})

const changedKinds = new WeakMap<object, Partial<Record<KindName, Kind>>>()

/** Thousands of bonds have the same few traits, and so one kind. */
export function kindOf({ kind, traits }: Pick<Draft, 'kind' | 'traits'>): Kind {
  if (!traits) return kinds[kind]
  let known = changedKinds.get(traits)
  if (!known) changedKinds.set(traits, (known = {}))
  return (known[kind] ??= Object.assign({}, kinds[kind], traits))
}

/** The market's suffix in the data vendor's codes. */
export const splitCode = (key: string) => {
  const dot = key.lastIndexOf('.')
  return { code: key.slice(0, dot), market: key.slice(dot + 1) }
}
