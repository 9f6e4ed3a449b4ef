/*
 * Keeps the state of the form for a new index and submits it. The chosen group decides which
 * constituents are loaded, their number sets the least cap, and `confirm` checks the result before
 * sending the record. Success goes to `onAdded`; a refusal goes to the form, or to a message box
 * once the form is gone.
 */
import { computed, onScopeDispose, reactive, ref, watch } from 'vue'
import { customIndexService } from '@/app_shell/records/customIndexes'
import { DEFAULT_KEY, useOptionalsStore } from '@/app_shell/store/optionals'
import { showMessageBox } from '@/components/common/dialogs/boxes'
import { useLoad } from '@/components/common/load/useLoad'
import { AddDays, FormatRangeDateText, TodayRangeNumber } from '@/dictionaries/time/ranges'
import {
  constituentsOf,
  EQUAL_WEIGHTS,
  isCountAllowed,
  leastCap,
  recordOf,
  type IndexDraft,
} from './indexDraft'

const daysAgo = (days: number) => FormatRangeDateText(AddDays(TodayRangeNumber(), -days))

/** What the user enters for a new index, and its way to the record service. */
export function useIndexForm(onAdded: (id: string) => void) {
  const optionals = useOptionalsStore()
  // The base date may lie between 365 days ago and yesterday, which is also the default.
  const dates = { min: daysAgo(365), max: daysAgo(1) }
  const draft = reactive<IndexDraft>({
    name: '',
    baseDate: dates.max,
    basePoint: 1000,
    method: EQUAL_WEIGHTS,
  })
  const groupKey = ref(DEFAULT_KEY)
  const group = computed(() => optionals.optionalData[groupKey.value])
  // Without a group there is nothing to load; otherwise a fresh copy of its items goes to
  // `constituentsOf`.
  const constituents = useLoad(() => group.value && [...group.value.items], constituentsOf)

  const least = computed(() => leastCap(constituents.data.value?.length ?? 0))
  // Going to a group with three constituents lifts a cap of 10 to 33.33. An empty cap stays empty,
  // and a higher one is kept.
  watch(least, (now) => {
    if (draft.cap && draft.cap < now) draft.cap = now
  })

  const isBusy = ref(false)
  const error = ref('')
  watch(groupKey, () => (error.value = ''))
  let isClosed = false
  // `confirm` may still be waiting when the form goes away, and reads this flag afterwards to
  // choose where an error appears.
  onScopeDispose(() => (isClosed = true))

  // A cap is required for every method but equal weights. A failed load does not block the button,
  // because `confirm` tries it again.
  const canConfirm = computed(
    () =>
      !isBusy.value &&
      constituents.state.value !== 'loading' &&
      !!draft.name.trim() &&
      (draft.method === EQUAL_WEIGHTS || !!draft.cap) &&
      !!group.value?.items.length,
  )

  async function confirm() {
    if (constituents.state.value === 'failed') await constituents.reload()
    const keys = constituents.data.value
    if (!keys) {
      error.value = '操作失败'
      return
    }
    // Counts the constituents left after filtering, which can be fewer than the items in the
    // group.
    if (!isCountAllowed(keys.length)) {
      error.value = '当前板块参与计算的成分股数量，不在2-500只范围内，请重新选择板块。'
      return
    }
    isBusy.value = true
    const record = recordOf(draft, keys, String(group.value!.id))
    const added = await customIndexService.addIndex(draft.name, record)
    isBusy.value = false
    // Called even if the form has been closed, so that the new index still reaches the list.
    if (added.success) onAdded(added.data)
    else if (isClosed) showMessageBox({ message: `“${draft.name}”未能新建：${added.errorMsg}` })
    else error.value = added.errorMsg
  }

  const groups = computed(() => optionals.optionalData)
  return { draft, dates, groups, groupKey, group, least, error, canConfirm, confirm }
}
