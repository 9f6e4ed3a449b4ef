import { ref } from 'vue'
import { boardFieldService, type BoardLayout } from '@/app_shell/records/boardLayouts'
import { useOptionalsStore } from '@/app_shell/store/optionals'
import { findBoardSet } from '@/dictionaries/fields/boardSets'
import { savingLayout } from '../columns/savingLayout'
import { entriesOf } from './fieldEntries'
import { useCandidates } from './useCandidates'
import { useChosenFields } from './useChosenFields'

export interface EditedBoard {
  category: number | 'optional'
  /** The key of the watch list that the board shows. */
  blockCode?: string
}

/** One edit of a board's layout, from what is stored to saving it. */
export function useFieldEdit({ category, blockCode = '' }: EditedBoard) {
  const isOptional = category === 'optional'
  const watchLists = useOptionalsStore()
  const own = isOptional ? (watchLists.data[blockCode]?.id ?? '') : category

  const chosen = useChosenFields()
  const candidates = useCandidates(() => chosen.all.value)
  const colNum = ref(1)
  /** The keys of the other watch lists that get the layout, too. */
  const alsoFor = ref<string[]>([])

  const describe = () => [colNum.value, ...chosen.all.value.map(({ id }) => id)].join()
  let loaded = ''

  function show({ fields, fixedColumnLen = colNum.value }: Partial<BoardLayout>) {
    chosen.replace(entriesOf(fields ?? []))
    colNum.value = fixedColumnLen
    candidates.restart()
  }

  function load() {
    show(boardFieldService.getFieldsByCategory(own, isOptional))
    loaded = describe()
  }
  const isChanged = () => describe() !== loaded || alsoFor.value.length > 0

  load()
  // Without the user's layouts it begins with the built-in one, as the board did.
  boardFieldService.whenRead()?.then(
    () => isChanged() || load(),
    () => {},
  )

  return {
    chosen,
    candidates,
    colNum,
    alsoFor,
    isChanged,
    addField: () => chosen.append(candidates.take()),
    revert: () => show(findBoardSet(category)),

    /** Answers whether the layout is stored; if it is not, the user is told. */
    save() {
      const layout = {
        fields: chosen.all.value.map(({ field }) => field),
        fixedColumnLen: colNum.value,
      }
      const others = alsoFor.value.flatMap((key) => watchLists.data[key]?.id ?? [])
      return savingLayout([...others, own], layout)
    },
  }
}
