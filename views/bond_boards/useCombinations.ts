/*
 * Holds the state of a screen's filter panel and turns it into the parameters that the boards
 * search by. The functions in `flows` compute the next combinations from the present ones; `apply`
 * stores what changed and then publishes it. A query takes a second path: it sets `shown`, copies
 * it to `asked`, and `filterParams` follows from that. So an edit or a rename leaves the boards
 * alone, while choosing, copying or removing a combination goes through both.
 */
import { computed, shallowRef } from 'vue'
import { storage } from '@/app_shell/storage/pageStorage'
import { defaultLists, editedLists } from '@/app_shell/storage/unsavedEdits'
import { useStored } from '@/app_shell/storage/useStored'
import { usageTracker } from '@/app_shell/tracking/usageTracker'
import { debounce } from '@/app_shell/utils/timing'
import { zuf } from '@/app_shell/zuf'
import { freeTemplateName, MOST_TEMPLATES } from '@/components/analysis/templates'
import { useAsOfToday } from '@/components/common/dates/useTimeRange'
import { showMessageBox, showNameInputBox } from '@/components/common/dialogs/boxes'
import * as flows from './combinations'
import {
  captionsOf,
  allBondsFilter,
  paramsOf,
  recordOf,
  thisYear,
  type SearchData,
  type Selector,
} from './filter'
import type { ScreenDescription } from './screens'

/** In ms. */
const QUIET_TIME = 300

/**
 * Storage may hold null or an old shape, so both members are tested; what is inside `searchData`
 * is not.
 */
const isCombination = (one?: Partial<flows.BondFilterCombination> | null) =>
  typeof one?.name === 'string' && one.searchData instanceof Object

/**
 * One damaged entry rejects the whole list, and the default takes its place.
 */
const isUsable = ({ tabData }: flows.SavedBondCombinations) => tabData.every(isCombination)

/** A screen's filter: the user's combinations, what the panel shows of one, and what the boards were last asked for. */
export function useCombinations(
  { code, isCFETS, prefix }: ScreenDescription,
  selectors: () => readonly Selector[],
) {
  // `code` must be a key of `editedLists`; destructuring fails otherwise.
  const { savedKey, unsavedKey } = editedLists[code]!
  const tabData = flows.defaultBondCombinations()
  // An edit can also be saved without this composable, on closing; the default registered here is
  // then the list it joins.
  defaultLists.set(savedKey, tabData)
  const stored = useStored(savedKey, { tabData, tabIndex: 0 }, { accepts: isUsable, isWork: true })

  const unsaved = storage.get<flows.BondFilterCombination>(unsavedKey)
  const state = shallowRef(flows.load(stored.value, isCombination(unsaved) ? unsaved! : null))
  const current = computed(() => flows.currentOf(state.value))
  const names = () => state.value.working.map(({ name }) => name)
  const shown = shallowRef(current.value.searchData)
  // Starts out equal to `shown`, so the boards have parameters before the first query.
  const asked = shallowRef(shown.value)
  // A new record sends the boards to their top: a new day alone gives them none.
  const year = useAsOfToday(thisYear)
  const filterParams = computed(() => {
    // Read only to subscribe: a new year then gives a new record although `asked` is the same.
    void year.value
    return paramsOf(asked.value, isCFETS)
  })

  function apply(next: flows.Combinations) {
    // Edit and combinations are written together: an edit that is back after a crash would replace the saved one.
    if (next.pending !== state.value.pending) storage.set(unsavedKey, next.pending)
    // Compared by identity: a flow that leaves the saved list alone has to hand back the same
    // object, or it is written again.
    if (next.saved !== state.value.saved) stored.value = next.saved
    // Last, since both comparisons need the former state.
    state.value = next
  }

  /** What every usage event of the screen begins with. */
  const event = (name: string) => ({
    eventName: `${prefix}_${name}`,
    portfolio_name: current.value.name,
  })

  // Of several calls within the quiet time only the last is reported. `data` is that call's, but
  // the combination's name is read when the timer fires.
  const reportScreening = debounce((operation_type: string, data: SearchData) => {
    const captions = captionsOf(data, selectors())
    void zuf.api.sa.track({ ...event('portfolio_screening'), ...captions, operation_type })
  }, QUIET_TIME)

  const reportTemplate = (operation_type: string) =>
    void usageTracker.trackCfesLeftHide({ ...event('template'), operation_type })

  function query(data = shown.value, operation = '查询') {
    shown.value = data
    // The copy makes a repeated query with equal data a new record, and so a new search.
    asked.value = { ...data }
    reportScreening(operation, recordOf(data, isCFETS))
  }

  function goTo(next: flows.Combinations) {
    // A flow that changes nothing returns the same state; then there is neither a search nor a
    // report.
    if (next === state.value) return
    apply(next)
    query(current.value.searchData)
  }

  function hasRoom() {
    const isFull = names().length >= MOST_TEMPLATES
    if (isFull) showMessageBox({ message: `最多添加${MOST_TEMPLATES}个组合`, time: 5 })
    return !isFull
  }

  // The limit is checked when the name is confirmed. A new combination begins with the filter for
  // all bonds, and the boards follow.
  function add(name: string) {
    if (!hasRoom()) return
    apply(flows.create(state.value, name))
    query(allBondsFilter(), '新建')
  }

  reportScreening('查询', recordOf(shown.value, isCFETS))

  return {
    state,
    isSaved: computed(() => flows.isSaved(state.value)),
    shown,
    filterParams,
    event,
    // Takes no argument, so that an event passed by a template cannot end up as `data`.
    query: () => query(),
    // Changes what is shown and asked for, not the combination itself.
    reset: () => query(allBondsFilter(), '重置'),
    select: (index: number) => goTo(flows.select(state.value, index)),
    edit: (data: SearchData) => apply(flows.edit(state.value, recordOf(data, isCFETS))),
    create() {
      const input = freeTemplateName(names(), '组合')
      showNameInputBox({ title: '新建', input, existsNames: names(), onOk: add })
    },
    // Saves what the panel shows; the boards are not asked again.
    save() {
      apply(flows.save(state.value, recordOf(shown.value, isCFETS)))
      reportScreening('保存', current.value.searchData)
    },
    copy(name: string) {
      if (!hasRoom()) return
      // Before the report, which bears the name of the combination that is then current.
      goTo(flows.copy(state.value, name))
      reportTemplate('复制组合')
    },
    rename(name: string) {
      apply(flows.rename(state.value, name))
      reportTemplate('重命名')
    },
    remove() {
      goTo(flows.remove(state.value))
      reportTemplate('删除组合')
    },
  }
}
