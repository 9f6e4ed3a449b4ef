import { computed, ref, shallowRef, watch } from 'vue'
import { boardFieldService, type BoardLayout } from '@/app_shell/records/boardLayouts'
import { useOptionalsStore } from '@/app_shell/store/optionals'
import { zuf } from '@/app_shell/zuf'
import { unrankedFields } from '@/dictionaries/fields/boardColumns'
import { findBoardSet } from '@/dictionaries/fields/boardSets'
import { findStockCategory, marketCodeOf } from '@/dictionaries/identity/category'
import { keyOf } from '@/dictionaries/identity/securities'
import { Category } from '@/dictionaries/market/productClasses'
import type { ListedSecurity } from '../../shared/listedSecurity'
import { type BoardColumn, type HostColumn, ListKind, type QuoteBoardParams } from '../params'
import { savingLayout } from './savingLayout'

const toColumn = (field: HostColumn): BoardColumn => ({
  ...field,
  canSort: unrankedFields.has(field.id) ? 0 : 1,
})

const find = (columns: readonly HostColumn[], { id }: HostColumn) =>
  columns.find((column) => column.id === id)

export interface BoardColumnOptions {
  params: () => QuoteBoardParams
  /** Users have layouts of their own. */
  canEditField: () => boolean
  /** Columns that replace those with their ids, just as the host gives them. */
  customFields: () => readonly HostColumn[]
  /** The host's own columns that layouts may hold. */
  selectedCustomFields: () => readonly HostColumn[]
}

/** The columns of a board: those of its category, as far as the user has not chosen others. */
export function useBoardColumns(options: BoardColumnOptions) {
  const { params, canEditField } = options
  const columns = shallowRef<readonly BoardColumn[]>([])
  const fixedColumnLen = ref(0)
  /** What the columns are for: a market category, or a watch list by its id at the service. */
  const category = ref<number | string>()

  function withHostColumn(field: HostColumn): BoardColumn | [] {
    const own = find(options.customFields(), field)
    if (own) return { canSort: 0, ...own }
    const chosen = find(options.selectedCustomFields(), field)
    return field.custom && !chosen ? [] : toColumn(chosen ?? field)
  }

  function changeFields({ fields, fixedColumnLen: fixed }: BoardLayout) {
    columns.value = canEditField() ? fields.flatMap(withHostColumn) : fields.map(toColumn)
    fixedColumnLen.value = fixed
  }

  function readLayout(wanted: number | string): BoardLayout {
    const isWatchList = typeof wanted === 'string'
    if (canEditField()) return boardFieldService.getFieldsByCategory(wanted, isWatchList)
    const { fields, fixedColumnLen: fixed = 0 } = findBoardSet(
      isWatchList ? Category.ShanghaiShare : wanted,
    )
    return { fields, fixedColumnLen: fixed }
  }

  async function choose(wanted: number | string) {
    if (wanted === category.value) return
    category.value = wanted
    changeFields(readLayout(wanted))
    // The first boards open before the user's layouts are there; without them they have the built-in ones.
    const layouts = canEditField() && boardFieldService.whenRead()?.catch(() => {})
    if (!layouts) return
    await layouts
    if (wanted === category.value) changeFields(readLayout(wanted))
  }

  let latest = 0

  /**
   * A board without a category takes that of its first security; an empty one keeps its columns. Beijing's shares
   * have a set of fewer columns, and decide only among themselves: else they would whenever one leads a ranking.
   */
  async function chooseFor(securities: readonly ListedSecurity[]) {
    const first = securities.find(({ finance_mic }) => finance_mic !== 'NEEQ') ?? securities[0]
    const turn = ++latest
    const { type, blockCode, category: given = -1 } = params()
    if (given !== -1) return choose(given)
    if (type === ListKind.WatchList)
      return choose(useOptionalsStore().data[String(blockCode)]?.id ?? '')
    if (!first) return
    const { finance_mic } = first
    const hq_type_code = first.hq_type_code || (await zuf.api.fin.cache.getHqTypeCode(keyOf(first)))
    if (turn === latest) void choose(findStockCategory(marketCodeOf({ finance_mic, hq_type_code })))
  }

  watch(
    () => params().category,
    (given = -1) => given !== -1 && void choose(given),
    { immediate: true },
  )

  return {
    columns,
    category: computed(() => category.value),
    /** How many columns stay in view at the left. */
    frozen: computed(() => params().fixedColumnLen ?? fixedColumnLen.value),
    chooseFor,

    /** The user's layouts have changed. */
    showStored() {
      if (category.value !== undefined) changeFields(readLayout(category.value))
    },

    async deleteField(id: string) {
      const before = columns.value
      const fields = before.filter((column) => column.id !== id)
      columns.value = fields
      if (category.value === undefined) return
      const layout = { fields, fixedColumnLen: fixedColumnLen.value }
      const isSaved = await savingLayout([category.value], layout)
      if (!isSaved && columns.value === fields) columns.value = before
    },
  }
}
