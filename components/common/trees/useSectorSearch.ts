import { ref, shallowRef, watch } from 'vue'
import { inUsualWidth } from '@/dictionaries/format/typed'
import { host } from '../host'
import { useShortList } from '../rows/useShortList'
import { toNode, type SectorNode } from './useSectorTree'

const NOTHING = '未找到匹配项'

/** Finds sectors by name. */
export function useSectorSearch(found: (sector: SectorNode) => void) {
  const text = ref('')
  const results = shallowRef<SectorNode[]>([])
  /** Stands in place of results, once there is an answer without any. */
  const notice = ref('')
  const list = useShortList(() => results.value, 5)
  /** Enter was pressed before the answer. */
  let isAwaited = false

  watch(text, async (wanted) => {
    results.value = []
    notice.value = ''
    isAwaited = false
    if (!wanted) return
    const sectors = await host.findSectors(inUsualWidth(wanted)).catch(() => undefined)
    if (text.value !== wanted) return
    results.value = sectors?.map(toNode) ?? []
    notice.value = sectors ? NOTHING : '搜索失败，请稍后重试'
    if (isAwaited && results.value[0]) void take(results.value[0])
  })

  async function take(result: SectorNode) {
    text.value = ''
    // What was found is enough to go there; only its place in the tree may be missing.
    const sector = result.parentId
      ? undefined
      : await host.sectorInfo(result.id).catch(() => undefined)
    found(sector ? toNode(sector) : result)
  }

  /** The results cover the tree for as long as there is a text. */
  function leave() {
    text.value = ''
  }

  function enter(result?: SectorNode) {
    if (result) void take(result)
    else if (notice.value === NOTHING) leave()
    else isAwaited = true
  }

  function onKey(event: KeyboardEvent) {
    // Without a search, Escape is for the dialog around the tree.
    if (event.key === 'Escape' && !text.value) return
    event.stopPropagation()
    list.onKey(event, { Enter: enter, Escape: leave })
  }

  return { text, notice, list, take, leave, onKey }
}
