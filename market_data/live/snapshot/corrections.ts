/*
 * Turns a server's snapshot record into what screens show: display codes, names, change figures
 * and lot sizes. correctSnapshot finds the record's type by its hq_type_code, or by the market of
 * its key where that is empty, and runs the corrections whose condition the type meets, in list
 * order. The choice depends on the type alone and is kept, so each step must itself check which
 * fields the record has.
 */
import { NO_VALUE, type SnapshotRecord } from '@/contract/security'
import { foreignHqTypeCode } from '@/dictionaries/codes/foreignTypes'
import { handleDataPrecision } from '@/dictionaries/format/numbers'
import { findStockCategory, marketCodeOf, splitMarketCode } from '@/dictionaries/identity/category'
import { formatProdCode, formatProdName } from '@/dictionaries/identity/display'
import { marketOfKey } from '@/dictionaries/market/codesOf'
import { IsForeignCurrency, IsFutures } from '@/dictionaries/market/keyTests'
import { isFxOrGold } from '@/dictionaries/market/productClasses'
import {
  IsGlobalForeignCurrency,
  IsGoldForeign,
  IsGoldForeignForward,
} from '@/dictionaries/market/recordTests'
import { isFigure, percentOf } from '@/dictionaries/market/values'
import { words } from '@/dictionaries/words'

interface TypeIdentity {
  finance_mic: string
  hq_type_code: string
}

interface Correction {
  /** Every type without one. */
  of?: (type: TypeIdentity) => boolean
  correct: (snapshot: SnapshotRecord, type: TypeIdentity) => void
}

type Group = Partial<SnapshotRecord> | null | undefined

const groupsOf = ({ business_data_grp }: SnapshotRecord) => business_data_grp as Group[] | undefined
const groupOf = (snapshot: SnapshotRecord, business: number) => groupsOf(snapshot)?.[business]

const ofCode =
  (...codes: string[]) =>
  ({ finance_mic, hq_type_code }: TypeIdentity) =>
    codes.includes(`${finance_mic}.${hq_type_code}`)

const isInterbankFx = ({ finance_mic }: TypeIdentity) => finance_mic === 'FXCFES'
const isGold = (type: TypeIdentity) => IsGoldForeign(type) || IsGoldForeignForward(type)

/** Traded by matching: the pair is what people know them by. */
const isMatchedFx = (type: TypeIdentity) =>
  isInterbankFx(type) && foreignHqTypeCode.foreignMatchHqTypeCode.includes(type.hq_type_code)

/** Elsewhere volumes come in single shares. */
export const marketsWithLots = new Set(words('XSHG XSHE CSI CNI NEEQ XBHS VEPUHS'))

const indexPeriods = ['指数日', '指数周', '指数月', '指数年']

/** A quantity that stands before the code as soon as there are several. */
const prefixCode = (field: string) => (snapshot: SnapshotRecord) => {
  // A contract_unit of 100 turns "JPYCNY" into "100JPYCNY"; 1, or no number, leaves the code as it
  // is.
  const count = snapshot[field]
  if (isFigure(count) && count > 1)
    snapshot.display_prod_code = `${count}${snapshot.display_prod_code as string}`
}

/**
 * Fields of the group overwrite those of the record; a missing or null group changes nothing.
 */
function takeGroup(snapshot: SnapshotRecord, business: number) {
  Object.assign(snapshot, groupOf(snapshot, business))
}

/** Works the change out against the last trade of the day before, as far as the record tells it. */
function deriveChange(snapshot: SnapshotRecord) {
  // Undefined means that the record says nothing of the price, while NO_VALUE says that there is
  // none and goes on to the dashes below.
  const { last_px, px_change, tick_size } = snapshot
  if (last_px === undefined) return
  if (px_change === undefined && snapshot.business_final_px === undefined) return
  // A base that is missing or 0 is worked back from the change: 7.5 with a px_change of 0.25 gives
  // 7.25.
  if (!snapshot.business_final_px && last_px !== NO_VALUE)
    snapshot.business_final_px = isFigure(px_change) ? last_px - px_change : NO_VALUE
  const base = snapshot.business_final_px as number | undefined
  if (base !== undefined) snapshot.preclose_px = base
  // Both fields are overwritten, so that no change stands beside a price it cannot belong to.
  if (!isFigure(last_px) || !isFigure(base)) {
    Object.assign(snapshot, { px_change: '--', px_change_rate: '--' })
    return
  }
  const rounded = (price: number) =>
    tick_size === undefined ? price : handleDataPrecision(price, tick_size)
  // Rounding comes before subtracting, so that the change is the difference of the two rounded
  // prices.
  const change = rounded(last_px) - rounded(base)
  snapshot.px_change = change
  // The base is 0 where px_change equals last_px, and cannot serve as a divisor.
  snapshot.px_change_rate = base === 0 ? 0 : percentOf(change, base)
}

/** What servers leave to the terminal, in this order; later corrections see what earlier ones did. */
const corrections: readonly Correction[] = [
  {
    // Has to precede deriveChange, which then measures the change from the opening price where no
    // earlier price has a value.
    correct(snapshot) {
      const { open_px } = snapshot
      if (open_px === undefined) return
      if (snapshot.business_final_px === NO_VALUE) snapshot.business_final_px = open_px
      if (snapshot.preclose_px === NO_VALUE) snapshot.preclose_px = open_px
    },
  },
  {
    of: IsGlobalForeignCurrency,
    correct(snapshot, type) {
      if (snapshot.prod_name)
        snapshot.prod_name = formatProdName({ prod_name: snapshot.prod_name, ...type })
      // Comes before deriveChange, so that a change worked out there rests on the group's prices.
      takeGroup(snapshot, 2)
    },
  },
  {
    of: ofCode('BONDCFES.BNPJI'),
    correct(snapshot) {
      if (!snapshot.prod_name) return
      const shorten = (name: string, period: string) => name.replace(period, '指数')
      // A name that holds 指数月 keeps only 指数 of it; names without a period pass unchanged.
      snapshot.prod_name = indexPeriods.reduce(shorten, snapshot.prod_name)
      snapshot.data_name = snapshot.prod_name
    },
  },
  {
    of: (type) => isInterbankFx(type) || isGold(type),
    correct(snapshot) {
      // Forwards are told by their code, since the type alone does not separate them here.
      if (snapshot.prod_code.includes('FWD')) takeGroup(snapshot, 1)
    },
  },
  {
    of: (type) => isInterbankFx(type) || isFxOrGold(findStockCategory(marketCodeOf(type))),
    correct: deriveChange,
  },
  {
    correct(snapshot, type) {
      // Every record gets its display code here; the entries below replace it or put a quantity
      // before it, so they must follow.
      snapshot.display_prod_code = formatProdCode({ prod_code: snapshot.prod_code, ...type })
    },
  },
  {
    of: isMatchedFx,
    correct(snapshot) {
      // Stands before the prefixes, which would otherwise be overwritten by the pair.
      if (snapshot.money_type) snapshot.display_prod_code = snapshot.money_type
    },
  },
  { of: IsForeignCurrency, correct: prefixCode('contract_unit') },
  { of: IsGlobalForeignCurrency, correct: prefixCode('interest_days') },
  {
    of: IsFutures,
    correct(snapshot) {
      // Saves the contract's real size before the next entry can set shares_per_hand to 1.
      snapshot.future_shares_per_hand = snapshot.shares_per_hand
    },
  },
  {
    of: ({ finance_mic }) => !marketsWithLots.has(finance_mic),
    correct(snapshot) {
      // A record without the field does not gain it.
      if (snapshot.shares_per_hand !== undefined) snapshot.shares_per_hand = 1
    },
  },
  {
    of: ofCode('MMCFES.CPR', 'MMCFES.CCD', 'MMCFES.OR'),
    correct(snapshot) {
      const group = groupOf(snapshot, 1)
      if (!group || !isFigure(group.business_amount)) return
      const business_amount = 100 * group.business_amount
      // An amount of 5 becomes 500 in a new group within a new array, as the old ones may be
      // shared. A second pass would multiply again, so a record should be corrected once.
      snapshot.business_data_grp = groupsOf(snapshot)!.with(1, { ...group, business_amount })
    },
  },
]

interface TypeCorrections {
  type: TypeIdentity
  steps: readonly Correction['correct'][]
}

/** Quotes come by the thousand, types by the hundred: what applies is found once a type. */
const known = new Map<string, TypeCorrections>()

function correctionsOf(wireType: string, market: string): TypeCorrections {
  // All records with the same name share one entry, so a condition must not look at the snapshot.
  const name = wireType || market
  let found = known.get(name)
  if (!found) {
    const type = splitMarketCode(name)
    const steps = corrections.filter(({ of }) => of?.(type) ?? true).map(({ correct }) => correct)
    known.set(name, (found = { type, steps }))
  }
  return found
}

/** Changes the record, but nothing in it: others may hold its groups. */
export function correctSnapshot(snapshot: SnapshotRecord): SnapshotRecord {
  const market = marketOfKey(snapshot.prod_code_all as string)
  const { type, steps } = correctionsOf(snapshot.hq_type_code, market)
  for (const correct of steps) correct(snapshot, type)
  return snapshot
}
