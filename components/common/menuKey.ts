const SELECTED = ['row', 'cell', 'option']
  .map((role) => `[role=${role}][aria-selected=true]`)
  .join()

/**
 * The menu key opens the menu of what is selected, below it, or else that of the chart. By itself, the browser asks
 * whatever has the keyboard: a whole list, which cannot tell which row is meant, or what stands around a chart.
 */
export function aimMenuKey() {
  function aim(event: MouseEvent) {
    const isByKey = event.button < 0
    if (!isByKey) return
    const holder = event.target as Element
    // A panel keeps the rows and charts that it has shown before, hidden.
    const inSight = (selector: string) =>
      [...holder.querySelectorAll(selector)].find((each) => each.checkVisibility())
    const selected = inSight(SELECTED)
    const part = selected ?? inSight('canvas')
    if (!part) return
    event.preventDefault()
    event.stopPropagation()

    let { clientX, clientY } = event
    if (selected) {
      const { left, bottom } = selected.getBoundingClientRect()
      clientX = Math.max(left, holder.getBoundingClientRect().left) + 40
      clientY = bottom
    }
    const ask = (type: string) =>
      new MouseEvent(type, { bubbles: true, cancelable: true, button: 2, clientX, clientY })
    // Lists are for the row on which a gesture began.
    if (selected) selected.dispatchEvent(ask('mousedown'))
    part.dispatchEvent(ask('contextmenu'))
  }
  addEventListener('contextmenu', aim, true)
}
