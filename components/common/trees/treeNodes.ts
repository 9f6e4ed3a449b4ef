export interface TreeNode {
  id: number | string
  name: string
  children?: TreeNode[]
  isExpand?: boolean
}

export interface TreeLine<Node extends TreeNode> {
  node: Node
  level: number
  isParent: boolean
}

/** The lines of a tree in sight, from top to bottom: the children of folded nodes are not there. */
export function treeLines<Node extends TreeNode>(nodes: Node[], level = 1): TreeLine<Node>[] {
  return nodes.flatMap((node) => {
    const children = (node.children ?? []) as Node[]
    const line = { node, level, isParent: children.length > 0 }
    return node.isExpand ? [line, ...treeLines(children, level + 1)] : [line]
  })
}

const descendants = (node: TreeNode): TreeNode['id'][] =>
  (node.children ?? []).flatMap((child) => [child.id, ...descendants(child)])

/** The checked nodes after a box changed: it takes all that lies below it along, never its parent. */
export function checkNode(checked: TreeNode['id'][], node: TreeNode, on: boolean) {
  const changed = [node.id, ...descendants(node)]
  return on ? [...new Set([...checked, ...changed])] : checked.filter((id) => !changed.includes(id))
}
