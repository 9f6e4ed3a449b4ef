import { Comment, Fragment, type VNode } from 'vue'

/** The name of a size in per cent, a number of pixels that fits its content, or "rest" for what the others leave. */
export type Pane<Name extends string = string> = Name | number | 'rest'

/** In pixels. */
export const LINE = 4
/** No pane gets smaller, so that its line can always be taken again. */
export const LEAST = 48

export const isNamed = <Name extends string>(pane?: Pane<Name>): pane is Name =>
  typeof pane === 'string' && pane !== 'rest'

/** A line moves between two panes that both give way, and leaves its place in one of them at least. */
export const canDrag = (pair: readonly (Pane | undefined)[]) =>
  pair.some(isNamed) && pair.every((pane) => typeof pane === 'string')

/** In pixels: what a pane of fixed size leaves the others in a low or enlarged window. A chart can be read in it. */
const READABLE = 160

export function flexOf(pane: Pane, sizes: Readonly<Record<string, number>>) {
  if (typeof pane === 'number') return `0 0 min(${pane}px, 100% - ${READABLE}px)`
  return isNamed(pane) ? `0 1 ${sizes[pane]}%` : '1 1 0'
}

/** Two neighbouring panes from the first one's start to the second one's end, and the length of all. */
export interface Span {
  start: number
  end: number
  whole: number
}

/** The sizes of both neighbours, in per cent, when the middle of their line is at a position. */
export function sizesAround(position: number, { start, end, whole }: Span) {
  const room = end - start - LINE
  const first = Math.max(
    Math.min(position - start - LINE / 2, room - LEAST),
    Math.min(LEAST, room / 2),
  )
  return [first, room - first].map((length) => (length / whole) * 100)
}

const isRemark = ({ type, children }: VNode) =>
  type === Comment && !!children && children !== 'v-if'

/** What stands in each pane. A `v-for` fills several; what a `v-if` leaves out keeps its pane. */
export const contentsOf = (nodes: readonly VNode[] = []): VNode[] =>
  nodes.flatMap((node) => {
    if (node.type === Fragment) return contentsOf(node.children as VNode[])
    return isRemark(node) ? [] : [node]
  })
