import { cloneVNode, Comment, Fragment, type FunctionalComponent, type VNode } from 'vue'

function flatten(nodes: VNode[]): VNode[] {
  return nodes.flatMap((node) => {
    if (node.type === Comment) return []
    return node.type === Fragment ? flatten(node.children as VNode[]) : [node]
  })
}

/** Shows the pane at a position among those placed in it: each of them is told by its prop `show`. */
export const Panes: FunctionalComponent<{ shown: number }> = ({ shown }, { slots }) =>
  flatten(slots.default?.() ?? []).map((pane, index) =>
    cloneVNode(pane, { key: pane.key ?? index, show: index === shown }),
  )
Panes.props = ['shown']
