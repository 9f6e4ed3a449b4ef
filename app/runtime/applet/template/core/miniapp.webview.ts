// The kit's view layer: draws what the service layer sends, and tells it of taps through the console.
import type { Tap, Tree } from './tree'

const tell = (tap: Tap) =>
  console.log(`execute:__thread__.triggerEvent("tap", ${JSON.stringify(tap)})`)

function draw(tree: Tree, pageId: string): Node {
  if (typeof tree === 'string') return new Text(tree)
  const { tap: method, value, ...attributes } = tree.attributes
  const element = document.createElement(tree.tag)
  for (const [name, text] of Object.entries(attributes)) element.setAttribute(name, String(text))
  if (method) element.onclick = () => tell({ pageId, method, value })
  element.append(...tree.children.map((child) => draw(child, pageId)))
  // Kept to see what has changed.
  return Object.assign(element, { drawn: JSON.stringify([pageId, tree.tag, tree.attributes]) })
}

type Drawn = ChildNode & { drawn?: string }

/** An element that is the same but for its children stays, so a patch takes no button from under a finger. */
function update(parent: Node, next: Drawn[]) {
  const shown: Drawn[] = [...parent.childNodes]
  next.forEach((node, index) => {
    const old = shown[index]
    if (!old) parent.appendChild(node)
    else if (node.drawn && node.drawn === old.drawn) update(old, [...node.childNodes])
    else old.replaceWith(node)
  })
  for (const node of shown.slice(next.length)) node.remove()
}

function addCssNative(href: string) {
  if (document.baseURI === href) return
  // The pictures of a page lie beside its stylesheet.
  document.head.append(
    Object.assign(document.createElement('base'), { href }),
    Object.assign(document.createElement('link'), { href, rel: 'stylesheet' }),
  )
}

Object.assign(globalThis, {
  addCssNative,
  __bridge__: {
    patch: (pageId: string, tree: Tree) =>
      update(document.getElementById('page')!, [draw(tree, pageId) as Drawn]),
  },
})
