import { allBondsFilter, type SearchData } from './filter'

export type BondFilterCombination = { name: string; searchData: SearchData }

export interface SavedBondCombinations {
  tabData: BondFilterCombination[]
  /** The saved combination that was shown last. */
  tabIndex: number
}

/** All that a view knows of its combinations. The functions here answer a new record, and share what they leave alone. */
export interface Combinations {
  saved: SavedBondCombinations
  /** The tabs: the saved combinations, the shown one with its edits, and perhaps a new one at the end. */
  working: BondFilterCombination[]
  tabIndex: number
  isNewChanged: boolean
  /** What closing the view asks about. */
  pending: BondFilterCombination | null
}

export const defaultBondCombinations = (): BondFilterCombination[] => [
  { name: '全部债券', searchData: allBondsFilter() },
]

export const currentOf = ({ working, tabIndex }: Combinations) => working[tabIndex]!

/** No new combination waits to be saved. */
export const isSaved = ({ working, saved }: Combinations) => working.length <= saved.tabData.length

const isOnNew = ({ tabIndex, saved }: Combinations) => tabIndex >= saved.tabData.length

/** Goes to a tab. Saved combinations lose their edits, a new one keeps them. */
function show(
  { saved, isNewChanged }: Pick<Combinations, 'saved' | 'isNewChanged'>,
  unsaved: BondFilterCombination | undefined,
  tabIndex: number,
): Combinations {
  const isNew = tabIndex >= saved.tabData.length
  return {
    saved: isNew || tabIndex === saved.tabIndex ? saved : { ...saved, tabIndex },
    working: unsaved ? [...saved.tabData, unsaved] : saved.tabData,
    tabIndex,
    isNewChanged: !!unsaved && isNewChanged,
    pending: isNew && isNewChanged ? unsaved! : null,
  }
}

const newOf = ({ working, saved }: Combinations): BondFilterCombination | undefined =>
  working[saved.tabData.length]

const withSaved = (state: Combinations, tabData: BondFilterCombination[]) => ({
  ...state,
  saved: { ...state.saved, tabData },
})

/**
 * The first combination always holds all bonds, also those of the years since it was stored. An edit that nobody was
 * asked about, because the terminal was left, is shown again: closing the view asks about what is to be seen.
 */
export function load(
  stored: SavedBondCombinations,
  pending: Combinations['pending'],
): Combinations {
  const tabData = [...defaultBondCombinations(), ...stored.tabData.slice(1)]
  const tabIndex = stored.tabIndex in tabData ? stored.tabIndex : 0
  const saved = { tabData, tabIndex }
  if (!pending) return { saved, working: tabData, tabIndex, isNewChanged: false, pending }

  const known = tabData.findIndex(({ name }) => name === pending.name)
  const index = known < 0 ? tabData.length : known
  const working = tabData.toSpliced(index, 1, pending)
  return { saved, working, tabIndex: index, isNewChanged: known < 0, pending }
}

export const select = (state: Combinations, tabIndex: number) =>
  tabIndex === state.tabIndex ? state : show(state, newOf(state), tabIndex)

/** Other years reach a combination only when it is saved. */
export function edit(state: Combinations, chosen: SearchData): Combinations {
  const { name, searchData } = currentOf(state)
  const { Time, timeSetIn } = searchData
  const edited = { name, searchData: { ...chosen, Time, timeSetIn } }
  return {
    ...state,
    working: state.working.with(state.tabIndex, edited),
    isNewChanged: state.isNewChanged || isOnNew(state),
    pending: state.tabIndex ? edited : state.pending,
  }
}

export const create = (state: Combinations, name: string) =>
  show(state, { name, searchData: allBondsFilter() }, state.saved.tabData.length)

export function save(state: Combinations, searchData: SearchData) {
  const { saved, tabIndex } = state
  const tabData = saved.tabData.toSpliced(tabIndex, 1, { ...currentOf(state), searchData })
  return show(withSaved(state, tabData), isOnNew(state) ? undefined : newOf(state), tabIndex)
}

/** Copies what is saved, without its edits. */
export function copy(state: Combinations, name: string) {
  const { tabData } = state.saved
  const longer = [...tabData, { ...tabData[state.tabIndex]!, name }]
  return show(withSaved(state, longer), undefined, tabData.length)
}

export function rename(state: Combinations, name: string): Combinations {
  const { name: former } = currentOf(state)
  const renamed = (one: BondFilterCombination) => (one.name === former ? { ...one, name } : one)
  return {
    ...(isOnNew(state) ? state : withSaved(state, state.saved.tabData.map(renamed))),
    working: state.working.map(renamed),
    pending: state.pending && renamed(state.pending),
  }
}

export function remove(state: Combinations) {
  const { saved, tabIndex } = state
  if (isOnNew(state)) return show(state, undefined, tabIndex - 1)
  return show(withSaved(state, saved.tabData.toSpliced(tabIndex, 1)), newOf(state), tabIndex - 1)
}
