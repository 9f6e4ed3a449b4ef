import { report } from './report'

/** The name under which the shell tells a window's page what frame it has. */
export const SET_FRAME = '__shellSetFrame'

const press = (grip: string, { button, screenX, screenY, clientX, clientY }: MouseEvent) =>
  button === 0 &&
  report('press', { grip, x: screenX, y: screenY, across: clientX / innerWidth, down: clientY })

function isTitle(element: Element | null): boolean {
  if (!element || element.matches('button, input, a')) return false
  const region = getComputedStyle(element).getPropertyValue('app-region')
  return region === 'drag' || (region !== 'no-drag' && isTitle(element.parentElement))
}

/** The edges are elements of their own: a guest would keep the pointer's events to itself. */
function createEdges() {
  const edges = document.createElement('div')
  const shadow = edges.attachShadow({ mode: 'closed' })
  for (const grip of ['n', 's', 'w', 'e', 'nw', 'ne', 'sw', 'se']) {
    const edge = shadow.appendChild(document.createElement('div'))
    const size = `${grip.length * 4}px`
    Object.assign(edge.style, {
      position: 'fixed',
      zIndex: 2 ** 31 - 1,
      cursor: `${grip}-resize`,
      width: /[we]/.test(grip) ? size : '100%',
      height: /[ns]/.test(grip) ? size : '100%',
      [grip.includes('s') ? 'bottom' : 'top']: 0,
      [grip.includes('e') ? 'right' : 'left']: 0,
    })
    edge.addEventListener('mousedown', (event) => {
      event.preventDefault()
      press(grip, event)
    })
  }
  return edges
}

function titlePressed(event: MouseEvent) {
  if (!isTitle(event.target as Element)) return
  // As on the title of a frame, what has the keyboard keeps it.
  event.preventDefault()
  press('title', event)
}

/** What a frame would do: a window moves by what its styles call "app-region: drag", and sizes at its edges. */
export function offerGrips() {
  const edges = createEdges()
  addEventListener('mousedown', titlePressed, true)
  addEventListener('mouseup', () => report('release'), true)
  function setFrame(hasSystemFrame: boolean, hasEdges: boolean) {
    const root = document.documentElement as HTMLElement | null
    root?.toggleAttribute('data-system-frame', hasSystemFrame)
    if (!hasEdges) edges.remove()
    else if (!edges.isConnected) root?.append(edges)
  }
  Object.assign(globalThis, { [SET_FRAME]: setFrame })
}
