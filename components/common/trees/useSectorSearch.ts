import { ref, shallowRef, watch } from 'vue'
import { host } from '../host'
import { useRowWindow } from '../rows/useRowWindow'
import { toNode, type SectorNode } from './useSectorTree'

/** Finds sectors by name; the results stand in a window of five rows. */
export function useSectorSearch(found: (sector: SectorNode) => void) {
  const text = ref('')
  const results = shallowRef<SectorNode[]>([])
  /** Stands in place of results, once there is an answer without any. */
  const notice = ref('')
  const rows = useRowWindow(() => results.value, 5)

  watch(text, async (wanted) => {
    results.value = []
    notice.value = ''
    if (!wanted) return
    const sectors = await host.findSectors(wanted).catch(() => undefined)
    if (text.value !== wanted) return
    results.value = sectors?.map(toNode) ?? []
    notice.value = sectors ? '未找到匹配项' : '搜索失败，请稍后重试'
    rows.restart()
  })

  async function take(result = results.value[rows.active.value]) {
    text.value = ''
    if (!result) return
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

  const keys: Record<string, () => void> = {
    ArrowUp: () => rows.moveActive('up'),
    ArrowDown: () => rows.moveActive('down'),
    Enter: () => void take(),
    Escape: leave,
  }
  function onKey(event: KeyboardEvent) {
    // Without a search, Escape is for the dialog around the tree.
    if (event.key === 'Escape' && !text.value) return
    event.stopPropagation()
    const act = keys[event.key]
    if (!act || event.isComposing) return
    event.preventDefault()
    act()
  }

  return { text, results, notice, rows, take, leave, onKey }
}
