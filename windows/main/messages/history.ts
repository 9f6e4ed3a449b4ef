/*
 * Keeps the page the user wants apart from the page last answered, and shows rows only while the
 * two are equal. Each move goes through turnTo, which drops the running request, changes the
 * wanted page at once and asks for it after a pause. A good answer replaces the shown page; a
 * failure takes the wanted page back to it.
 */
import { computed, reactive, ref, shallowRef } from 'vue'
import { recordsIn } from '@/contract/kinds'
import type { MessageNotice } from '@/contract/topics'
import { logFailure } from '@/app_shell/utils/logFailure'
import { isEqual } from '@/app_shell/utils/objects'
import { debounce } from '@/app_shell/utils/timing'
import { latestOnly } from '@/components/common/load/latestOnly'
import { inUsualWidth } from '@/dictionaries/format/typed'

export interface Paging {
  pageNo: number
  pageSize: number
}

export interface HistoryReply {
  code?: number
  data?: { dataList: MessageNotice[]; found: number }
}

/** Whoever pages on quickly asks only where they stop. */
const SETTLING_TIME = 1_000

/** Where an entry in the jump field leads; nowhere when it is no page number and none beyond the ends. */
export function jumpTarget(entry: string, pageCount: number): number | undefined {
  // Without any notices there is still page 1 to go to, so "4" among 0 pages gives 1.
  const last = Math.max(pageCount, 1)
  const wanted = Number(entry)
  if (wanted < 1) return 1
  if (wanted > last) return last
  // Text that is no number becomes NaN, passes both comparisons above and is turned away here, as
  // are fractions and leading zeros.
  return /^[1-9]\d*$/.test(entry) ? wanted : undefined
}

/** "09:30:00" is "09:30", and "2026-03-04" is "03-04". */
export function shortDate(publishDate: unknown) {
  if (typeof publishDate !== 'string') return ''
  return publishDate.includes(':') ? publishDate.slice(0, 5) : publishDate.slice(5)
}

/** The past notices, a page at a time. */
export function createHistory(request: (paging: Paging) => Promise<HistoryReply>) {
  const page = reactive<Paging>({ pageNo: 1, pageSize: 20 })
  const total = ref<number>()
  /** The last answer, and the page that it belongs to. */
  const shown = shallowRef({ paging: { ...page }, notices: [] as MessageNotice[] })
  /** Another page is on its way. */
  const isTurning = computed(() => !isEqual(page, shown.value.paging))
  const newsList = computed(() => (isTurning.value ? [] : shown.value.notices))
  const hasFailed = ref(false)
  // 90 notices at 20 a page give 5; an unknown total gives 0.
  const totalPageSize = computed(() => Math.ceil((total.value ?? 0) / page.pageSize))
  const requests = latestOnly()

  async function load() {
    // A copy, because page can move on while the request runs, and the answer must be kept with
    // the page it was asked for.
    const asked = { ...page }
    const handle = requests.begin()
    try {
      const { code, data } = await request(asked)
      if (code !== 200 || !data) throw new Error(`The service answered ${code}`)
      if (!requests.end(handle)) return
      shown.value = { paging: asked, notices: recordsIn<MessageNotice>(data.dataList) }
      total.value = data.found
    } catch (error) {
      // A failure of a request that has been overtaken must neither move the page nor be reported.
      if (!requests.end(handle)) return
      logFailure('The notices could not be loaded', error)
      // The wanted page equals the shown one again, so the old rows come back beside the failure.
      Object.assign(page, shown.value.paging)
      hasFailed.value = true
    }
  }

  const loadSoon = debounce(load, SETTLING_TIME)

  function turnTo(paging: Partial<Paging> = {}) {
    // Needed at once, because the next request begins only after the pause and an old answer could
    // arrive until then.
    requests.cancel()
    Object.assign(page, paging)
    hasFailed.value = false
    loadSoon()
  }

  return {
    page,
    total,
    newsList,
    isTurning,
    hasFailed,
    totalPageSize,
    refresh: () => turnTo(),
    resize: (pageSize: number) => turnTo({ pageSize, pageNo: 1 }),
    step(by: 1 | -1) {
      const pageNo = page.pageNo + by
      // Counts from the wanted page, so quick steps add up. Before the first answer there are 0
      // pages, and no step is taken.
      if (pageNo >= 1 && pageNo <= totalPageSize.value) turnTo({ pageNo })
    },
    jump(entry: string) {
      const pageNo = jumpTarget(inUsualWidth(entry).trim(), totalPageSize.value)
      // A target is at least 1, so this leaves out only entries that lead nowhere.
      if (pageNo) turnTo({ pageNo })
    },
  }
}

export type History = ReturnType<typeof createHistory>
