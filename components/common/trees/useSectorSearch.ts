import { ref, shallowRef, watch } from 'vue'
import { host } from '../host'
import { useRowWindow } from '../rows/useRowWindow'
import { toNode, type SectorNode } from './useSectorTree'

/** Finds sectors by name; the results stand in a window of five rows. */
export function useSectorSearch(found: (sector: SectorNode) => void) {
  const text = ref('')
  const results = shallowRef<SectorNode[]>([])
  const isAnswered = ref(false)
  const rows = useRowWindow(() => results.value, 5)

  watch(text, async (wanted) => {
    results.value = []
    isAnswered.value = false
    if (!wanted) return
    const sectors = await host.findSectors(wanted).catch(() => [])
    if (text.value !== wanted) return
    results.value = sectors.map(toNode)
    isAnswered.value = true
    rows.restart()
  })

  async function take(result = results.value[rows.active.value]) {
    text.value = ''
    if (!result) return
    const sector = result.parentId ? undefined : await host.sectorInfo(result.id)
    found(sector ? toNode(sector) : result)
  }

  const keys: Record<string, () => void> = {
    ArrowUp: () => rows.moveActive('up'),
    ArrowDown: () => rows.moveActive('down'),
    Enter: () => void take(),
  }
  function onKey(event: KeyboardEvent) {
    // Escape is for the dialog around the tree.
    if (event.key !== 'Escape') event.stopPropagation()
    const act = keys[event.key]
    if (!act || event.isComposing) return
    event.preventDefault()
    act()
  }

  return { text, results, isAnswered, rows, take, onKey }
}
