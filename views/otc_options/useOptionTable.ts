/*
 * Loads an option matrix in three steps, each asking with what the one before has given: the
 * varieties, then the axes of the chosen variety, then the securities of every column by term. The
 * choices are computed from the loaded lists and the stored record. A new choice is therefore only
 * written to storage, by choose, and the computed values follow from there.
 */
import { computed } from 'vue'
import { useStored } from '@/app_shell/storage/useStored'
import { stateOfChain, useLoad } from '@/components/common/load/useLoad'
import type { MatrixRow } from '@/components/quotes/live_table/matrix'
import { toListedSecurity } from '@/components/quotes/shared/listedSecurity'
import { useNewDayInSight } from '@/components/quotes/shared/useNewMarketDay'
import { offered } from '@/dictionaries/choices'
import { isOnSwaps } from '@/dictionaries/options/markets'
import { membersByTerm, optionAxes, optionVarieties } from '@/market_data/requests/optionBlocks'
import type { OptionChoices, OptionScreenDescription } from './description'

export type OptionTable = ReturnType<typeof useOptionTable>

/** The lists that a screen offers, what is chosen of them, and the securities of its matrix. */
export function useOptionTable(screen: OptionScreenDescription) {
  const { market, storage } = screen
  const stored = useStored<Record<string, unknown>>(storage.key, {})
  // Without member names the stored record is itself the variety, the same form in which choose
  // writes it.
  const storedAs = (choice: keyof OptionChoices) =>
    storage.members ? stored.value[storage.members[choice] ?? ''] : stored.value

  const varieties = useLoad(
    () => market.summary,
    () => optionVarieties(market),
  )
  const variety = computed(() =>
    offered(varieties.data.value, storedAs('variety'), screen.usualVariety),
  )

  const axes = useLoad(
    () => variety.value,
    (chosen) => optionAxes(market, chosen),
    { isEmpty: ({ strikes }) => !strikes.length },
  )
  /** Options on swaps have a column for each swap, and one strike at a time. */
  const hasSwapColumns = isOnSwaps(market)
  const skews = computed(() => (hasSwapColumns ? axes.data.value?.strikes : undefined))
  const skew = computed(() => offered(skews.value, storedAs('skew')))
  const columns = computed(() => axes.data.value?.[hasSwapColumns ? 'swapTenors' : 'strikes'] ?? [])

  const models = screen.hasModels ? market.groups : undefined
  const model = computed(() => offered(models, storedAs('model')))

  // Gives one block for each column, in column order, or undefined until a variety and at least
  // one column are known. The model is not read here: choosing another leaves the securities as
  // they are.
  function blocks() {
    const [chosen, strike] = [variety.value, skew.value]
    if (!chosen || !columns.value.length) return undefined
    return columns.value.map((column) =>
      strike ? market.blockOf(chosen, strike, column.value) : market.blockOf(chosen, column),
    )
  }
  const members = useLoad(blocks, async (asked, handle) =>
    (await membersByTerm(asked, handle)).map(({ term, members: ofTerm }): MatrixRow => {
      // A missing member stays as a gap in its place, because cells and curves find a security by
      // the index of its column.
      const securities = ofTerm.map(
        (member) => member && { ...toListedSecurity(member), business_term: term },
      )
      return { title: term, securities }
    }),
  )

  const { state, reload } = stateOfChain(varieties, axes, members)
  useNewDayInSight(market.quotedIn, screen.logName, reload)

  function choose(change: OptionChoices) {
    // The stored record is replaced as a whole, so the current choices are merged in first;
    // otherwise a change of model alone would drop the variety.
    const chosen = { variety: variety.value, skew: skew.value, model: model.value, ...change }
    const kept = { ...chosen, skew: storage.isSkewText ? chosen.skew?.value : chosen.skew }
    // Only choices with a member name are kept. For caps this gives a record with rate and
    // volatility, and the skew is left out.
    const entries = Object.entries(storage.members ?? {}).map(
      ([choice, member]) => [member, kept[choice as keyof OptionChoices]] as const,
    )
    stored.value = storage.members ? Object.fromEntries(entries) : { ...chosen.variety }
  }

  return {
    varieties: varieties.data,
    variety,
    hasSwapColumns,
    skews,
    skew,
    models,
    model,
    choose,
    columns,
    rows: computed(() => members.data.value ?? []),
    state,
    reload,
  }
}
