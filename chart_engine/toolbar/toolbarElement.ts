/** Where a toolbar stands, in CSS pixels: over the canvas, or without `top` in the flow of a host. */
export interface ToolbarPosition {
  parent: HTMLElement
  top?: number
  right: number
}

/** What an open list keeps from the edge of the page, in px. */
const EDGE = 8

/** The element of one toolbar. It touches the page only for what differs from what it shows. */
export class ToolbarElement {
  readonly element = document.createElement('div')
  private html = ''
  private label = ''
  private position?: ToolbarPosition

  constructor(onClick: (role: string, value: string) => void) {
    const { element } = this
    element.className = 'klineframe-toolbar'
    element.addEventListener('click', (event) => {
      const piece = (event.target as Element).closest<HTMLElement>('[data-role]')
      event.stopPropagation()
      if (piece) onClick(piece.dataset.role!, piece.dataset.value ?? '')
    })
    // The chart keeps the keys, and starts nothing under its toolbar.
    for (const type of ['mousedown', 'dblclick', 'contextmenu']) {
      element.addEventListener(type, (event) => {
        event.preventDefault()
        event.stopPropagation()
      })
    }
    const keepWheel = (event: Event) => element.querySelector('.open') && event.stopPropagation()
    element.addEventListener('wheel', keepWheel, { passive: true })
  }

  show(html: string, label: string, position: ToolbarPosition): void {
    this.moveTo(position)
    const isNew = html !== this.html
    if (isNew) this.element.innerHTML = this.html = html
    if (isNew || label !== this.label) this.write(label)
    if (isNew) this.openList()
  }

  /** The arrows lead through an open list, and Enter chooses what they have reached, or closes it. False for other keys. */
  pressInList(key: string): boolean {
    const items = [...this.element.querySelectorAll<HTMLElement>('.toolbar-dropdown-item')]
    const reached = items.findIndex((item) => item.matches('.reached'))
    if (key === 'Enter') {
      const chosen = items[reached] ?? this.element.querySelector<HTMLElement>('.open > button')
      chosen?.click()
      return true
    }
    if (key !== 'ArrowDown' && key !== 'ArrowUp') return false
    const next = key === 'ArrowDown' ? reached + 1 : Math.max(reached, 0) - 1
    items[reached]?.classList.remove('reached')
    const item = items.at(next % items.length)
    item?.classList.add('reached')
    item?.scrollIntoView({ block: 'nearest' })
    return true
  }

  private moveTo(position: ToolbarPosition) {
    const { element, position: before } = this
    const { parent, top, right } = position
    if (parent === before?.parent && top === before.top && right === before.right) return
    this.position = position
    if (parent !== before?.parent) parent.append(element)
    element.classList.toggle('klineframe-toolbar-external', top === undefined)
    element.style.top = top === undefined ? '' : `${top}px`
    element.style.marginRight = `${right}px`
  }

  private write(label: string) {
    this.label = label
    const text = this.element.querySelector('[data-role=range-toggle] .toolbar-btn-text')
    if (text) text.textContent = label
  }

  /** Shows the list in the top layer, since many charts are lower; above its button where there is more room. */
  private openList() {
    const list = this.element.querySelector<HTMLElement>('.toolbar-dropdown-menu')
    if (!list) return
    for (const layer of this.element.querySelectorAll<HTMLElement>('[popover]'))
      layer.showPopover?.()
    const { top, bottom, right } = list.parentElement!.getBoundingClientRect()
    const below = innerHeight - bottom
    const isAbove = list.offsetHeight + EDGE > below && top > below
    Object.assign(list.style, {
      right: `${innerWidth - right}px`,
      maxHeight: `${(isAbove ? top : below) - EDGE}px`,
      ...(isAbove ? { bottom: `${innerHeight - top}px` } : { top: `${bottom}px` }),
    })
  }
}
