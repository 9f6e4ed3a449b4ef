import { GetDevicePixelRatio } from '../pixel'
import { ChartStyleResource as style } from '../style/resource'
import { createFloatingBox, showFloatingBox } from './floatingBox'
import type { REDarorContainer } from './redarorContainer'

export interface MenuEntry {
  text: string
  className?: string
  click(): void
}

/** The room that a menu needs, and how far it is moved back from the right edge without it. */
interface Room {
  width: number
  setback: number
}
/** CSS pixels. */
const HEIGHT = 60
const NARROW: Room = { width: 100, setback: 60 }

export function element(className: string, look: Partial<CSSStyleDeclaration> = {}): HTMLElement {
  const made = Object.assign(document.createElement('div'), { className })
  Object.assign(made.style, look)
  return made
}

export type MenuHost = Pick<REDarorContainer, 'UIElement' | 'Frame' | 'tooltip'>

/** A small menu over the chart. A choice closes it, and so does any key or a press anywhere else. */
export class PopupMenu {
  private shown: { box: HTMLElement; end: AbortController } | null = null

  constructor(
    private readonly chart: MenuHost,
    private readonly className: string,
    private readonly room = NARROW,
  ) {}

  /** Opens at a place in canvas pixels, inside the window there. */
  open(at: { x: number; y: number }, entries: readonly MenuEntry[], onDismiss?: () => void): void {
    this.Hide()
    const { chart, room } = this
    const box = createFloatingBox(chart.UIElement, this.className)
    const list = element('context-menu-item-box')
    list.append(...entries.map((entry) => this.row(entry)))
    box.appendChild(element('context-menu')).append(list)
    Object.assign(box.style, { padding: '2px 0', zIndex: 2, userSelect: 'none' })

    const ratio = GetDevicePixelRatio()
    const border = (chart.Frame.PtInFrame(at.x, at.y) ?? chart.Frame.main).ChartBorder
    const [x, right] = [at.x / ratio, border.GetRight() / ratio]
    const top = Math.min(at.y / ratio, border.GetBottom() / ratio - HEIGHT)
    showFloatingBox(box, x + room.width > right ? right - room.setback : x, Math.max(0, top))

    const end = new AbortController()
    const listening = { capture: true, signal: end.signal }
    const dismiss = () => {
      this.Hide()
      onDismiss?.()
    }
    for (const type of ['mousedown', 'touchstart'])
      document.addEventListener(
        type,
        ({ target }) => box.contains(target as Node) || dismiss(),
        listening,
      )
    // The page may show another security at that key, which the menu is not for. Escape is used up: the cross stays.
    const closeByKey = (event: KeyboardEvent) => {
      if (event.key === 'Escape') event.stopPropagation()
      dismiss()
    }
    document.addEventListener('keydown', closeByKey, listening)
    box.addEventListener('contextmenu', (event) => {
      event.preventDefault()
      event.stopPropagation()
    })
    this.shown = { box, end }
    chart.tooltip.pause(true)
  }

  private row({ text, className = '', click }: MenuEntry): HTMLElement {
    const look = { padding: '2px 14px', whiteSpace: 'nowrap', cursor: 'pointer' }
    const row = element(`context-menu-item ${className}`, look)
    row.textContent = text
    row.addEventListener('mouseenter', () => (row.style.background = style.MaskBGColor))
    row.addEventListener('mouseleave', () => (row.style.background = ''))
    row.addEventListener('click', () => {
      this.Hide()
      click()
    })
    return row
  }

  Hide(): void {
    if (!this.shown) return
    this.shown.end.abort()
    this.shown.box.remove()
    this.shown = null
    this.chart.tooltip.pause(false)
  }
}
