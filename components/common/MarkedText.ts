import { h, type FunctionalComponent, type VNodeChild } from 'vue'

const marks = new Set(['b', 'i', 'em', 'strong', 'small', 'sub', 'sup'])
const tag = /<(\/?)([a-z]+)\s*(\/?)>|\n/gi

/** The part of a text from `from` up to the end tag of `within`, as nodes, and where it ends. */
function parse(text: string, from: number, allowed: ReadonlySet<string>, within?: string) {
  const nodes: VNodeChild[] = []
  let position = from
  tag.lastIndex = from
  for (let found = tag.exec(text); found; found = tag.exec(text)) {
    const [whole, closing, given] = found
    const name = given?.toLowerCase() ?? 'br'
    const after = found.index + whole.length
    const before = text.slice(position, found.index)
    if (closing && name === within) {
      nodes.push(before)
      return { nodes, end: after }
    }
    if (name === 'br') {
      nodes.push(before, h('br'))
      position = after
    } else if (allowed.has(name) && !closing) {
      const inner = parse(text, after, allowed, name)
      nodes.push(before, h(name, inner.nodes))
      position = inner.end
    }
    tag.lastIndex = Math.max(position, after)
  }
  nodes.push(text.slice(position))
  return { nodes, end: text.length }
}

/**
 * Text from outside whose line breaks show, and with `marks` its plain marks such as `<b>` too.
 * Everything else in it stays text, so that no name can bring a script along.
 */
export const MarkedText: FunctionalComponent<{ text: string; marks?: boolean }> = (props) =>
  parse(props.text, 0, props.marks ? marks : new Set(), undefined).nodes
MarkedText.props = { text: String, marks: Boolean }
