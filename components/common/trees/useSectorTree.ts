import { ref } from 'vue'
import { host, type Sector, type SectorId } from '../host'
import type { TreeNode } from './treeNodes'

export interface SectorNode extends TreeNode, Partial<Sector> {
  id: SectorId
  parentId: SectorId
  children: SectorNode[]
}

/** Leaves out the plate codes that no screen shows. */
const plateFilter = [
  {
    FilterType: 'not',
    Condition: { FilterType: 'in', Field: 'PlateCode', Value: '1901 1905 1909' },
  },
]

export const toNode = (sector: Sector): SectorNode => ({
  ...sector,
  id: sector.sectornum,
  name: sector.prod_name,
  parentId: sector.parentsectornum,
  isExpand: false,
  children: [],
})

/** The tree of sectors, loaded as far as the user looks into it. */
export function useSectorTree(filterIds: () => SectorId[]) {
  const tree = ref<SectorNode[]>([])
  const requests = new Map<SectorId, Promise<SectorNode[]>>()

  /** A sector's children, asked for once; after a failure the next one who needs them asks again. */
  function childrenOf(id: SectorId) {
    const request =
      requests.get(id) ??
      host.sectorChildren(id, plateFilter).then((sectors) => sectors.map(toNode))
    requests.set(id, request)
    request.catch(() => requests.delete(id))
    return request
  }

  /** The children of a sector that is asked for itself. What is loaded ahead is whole. */
  async function wantedChildrenOf(id: SectorId) {
    const children = await childrenOf(id)
    return children.filter((child) => !filterIds().includes(child.id))
  }

  async function fill(node: SectorNode, read = childrenOf) {
    const children = await read(node.id)
    if (!node.children.length) node.children = children
  }

  /** Whether a node gets an arrow is known only with its children. Nobody waits for them. */
  function lookAhead(nodes: SectorNode[]) {
    for (const node of nodes) fill(node).catch(() => {})
  }

  async function loadTop() {
    if (!tree.value.length) tree.value = await wantedChildrenOf(0)
    lookAhead(tree.value)
  }

  async function load(node: SectorNode) {
    await fill(node, wantedChildrenOf)
    lookAhead(node.children)
  }

  /** The sectors above a node, from the top down. */
  async function pathTo(node: SectorNode) {
    const path: SectorId[] = []
    let parent = node.parentId
    while (parent && !path.includes(parent)) {
      path.unshift(parent)
      parent = (await host.sectorInfo(parent))?.parentsectornum ?? 0
    }
    return path
  }

  /** Opens every sector above a node, so that its line is in the tree. */
  async function reveal(node: SectorNode) {
    const [path] = await Promise.all([pathTo(node), loadTop()])
    let nodes = tree.value
    for (const id of path) {
      const parent = nodes.find((candidate) => candidate.id === id)
      if (!parent) return
      await load(parent)
      parent.isExpand = true
      nodes = parent.children
    }
  }

  return { tree, loadTop, load, reveal }
}
