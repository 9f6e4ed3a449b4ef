import { computed, onScopeDispose, shallowRef, watch } from 'vue'
import { isEqual } from '@/app_shell/utils/objects'
import { useLoad } from '@/components/common/load/useLoad'
import { paintSchedule } from '@/components/common/table/paintSchedule'
import { useViewActivity } from '@/components/common/viewActivity'
import type { SnapshotRecord } from '@/contract/security'
import { keyOf } from '@/dictionaries/identity/securities'
import { useLiveQuotes } from '@/market_data/live/useLiveQuotes'
import { membersOfBlock } from '@/market_data/requests/members'
import { groupValue } from '../../shared/businessGroups'
import type { ListedSecurity } from '../../shared/listedSecurity'
import { dressLines, HISTORY_COLORS } from './lines'
import type { MultiTermSnapshot, SeriesLine } from './types'

/** A place on a curve, and the key text of the security that is quoted there, if there is one. */
export interface Tenor {
  name: string
  key?: string
  /** The keys of lines that read another record, by id: the deals beside the best quotes. */
  keysOfLines?: Partial<Record<string, string>>
}

/** The tenors of securities that a table has loaded with their `business_term`. */
export const tenorsOf = (rows: readonly ListedSecurity[] = []) =>
  rows.map((row): Tenor => ({ name: String(row.business_term), key: keyOf(row) }))

export interface CurveOptions {
  lines: () => readonly SeriesLine[]
  /** Decimals; without a number, those of the quotes. */
  precision?: number
  /** Reads the value, where a line shows something else than the last price of its group. */
  read?: (quote: SnapshotRecord, line: SeriesLine) => number | undefined
}

const lastPrice = (quote: SnapshotRecord, { businessType }: SeriesLine) =>
  groupValue(quote, businessType)

/** The live points of some tenors, such as a matrix's column. Every tenor has all its series from the start. */
export function useCurvePoints(tenors: () => readonly Tenor[], options: CurveOptions) {
  const { lines, precision, read = lastPrice } = options
  const points = shallowRef<MultiTermSnapshot[]>([])
  const view = useViewActivity()
  // A new curve fills as fast as a table. Later a redraw costs as much as that of several tables, and shows less.
  const [filling, moving] = [paintSchedule(update), paintSchedule(update, 500)]
  let isWhole = false
  onScopeDispose(filling.cancel)
  onScopeDispose(moving.cancel)
  const keys = () =>
    tenors().flatMap(({ key, keysOfLines = {} }) =>
      [key, ...Object.values(keysOfLines)].flatMap((one) => one ?? []),
    )
  const quotes = useLiveQuotes(keys, {
    active: () => view.isActive,
    onQuotes: () => (isWhole ? moving : filling).request(),
    onForgotten: filling.request,
  })

  function update() {
    isWhole = keys().every((key) => quotes.get(key))
    const dressed = dressLines(lines(), HISTORY_COLORS)
    const next = tenors().map(({ name, key, keysOfLines }) => {
      const quoteOf = (own = key) => (own ? quotes.get(own) : undefined)
      const data = dressed.map((line) => {
        const quote = quoteOf(keysOfLines?.[line.id])
        return { type: line.id, color: line.color, data: (quote && read(quote, line)) ?? null }
      })
      return { name, precision: precision ?? quoteOf()?.tick_size, data }
    })
    if (!isEqual(next, points.value)) points.value = next
  }
  watch([tenors, lines], update, { immediate: true })

  return points as Readonly<typeof points>
}

export interface TenorCurveOptions extends CurveOptions {
  /** The field of a member that names its tenor. */
  tenorField?: () => string
  /** Names the tenor of a member, where no field does. */
  tenorOf?: (member: SnapshotRecord) => string
}

/** The members of a block as a live curve, in the block's order. */
export function useTenorCurve(block: () => string | undefined, options: TenorCurveOptions) {
  const { tenorField = () => 'business_term' } = options
  const { tenorOf = (member) => String(member[tenorField()] || member.prod_name) } = options
  const { data, state, reload } = useLoad(
    () => (block() ? { code: block()!, fields: tenorField() } : undefined),
    ({ code, fields }, handle) => membersOfBlock(code, { fields, __abortController__: handle }),
  )
  const tenors = computed(() =>
    (data.value ?? []).map((member) => ({
      name: tenorOf(member),
      key: member.prod_code_all as string,
    })),
  )
  return { points: useCurvePoints(() => tenors.value, options), members: data, state, reload }
}
