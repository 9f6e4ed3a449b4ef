import { FONT_FAMILY } from '../style/defaults'
import { ChartStyleResource as style } from '../style/resource'

/** An element beside the canvas for what appears over the chart. */
export function createFloatingBox(canvas: HTMLElement, className: string): HTMLElement {
  const box = document.createElement('div')
  box.className = className
  Object.assign(box.style, {
    position: 'absolute',
    display: 'none',
    boxSizing: 'border-box',
    padding: '4px 8px',
    border: '1px solid',
    borderRadius: '2px',
    font: `12px/20px ${FONT_FAMILY}`,
  })
  canvas.parentElement?.append(box)
  return box
}

/** Shows a box at a place in CSS pixels, in the colours of the skin. */
export function showFloatingBox(box: HTMLElement, left: number, top: number): void {
  Object.assign(box.style, {
    display: 'block',
    left: `${left}px`,
    top: `${top}px`,
    color: style.DefaultTextColor,
    borderColor: style.FrameBorderPen,
    backgroundColor: style.TooltipBGColor,
  })
}
