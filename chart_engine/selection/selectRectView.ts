/*
 * Shows a selection as HTML elements in one layer that is placed after the canvas. The layer holds
 * either the dashed rectangle of a drag or one band for each window, and each change replaces its
 * whole content. Boxes arrive in canvas pixels and are turned into CSS pixels here. The handles
 * are mere pictures: presses on them reach what lies below, and the close button alone reacts by
 * itself, through the callback given at construction.
 */
import { element } from '../container/popupMenu'
import type { Box } from '../drawings/geometry'
import { GetDevicePixelRatio } from '../pixel'
import { ChartStyleResource as style } from '../style/resource'

const icon = (path: string) =>
  '<svg viewBox="0 0 16 16" width="16" height="16" fill="none" stroke="#fff" stroke-width="1.4" ' +
  `style="display:block"><path d="${path}"/></svg>`

/** CSS pixels. */
const BUTTON = 16
const absolute = { position: 'absolute', boxSizing: 'border-box' }

/** What is seen of a selection. The pointer passes through all of it but the close button. */
export class SelectRectView {
  private readonly layer = element('select-rect-layer', { pointerEvents: 'none' })

  /** What is shown. A button that is made anew between press and release would lose its click. */
  private state = ''

  constructor(
    private readonly canvas: HTMLElement,
    private readonly close: () => void,
  ) {}

  /** The rectangle of a drag, in canvas pixels. */
  showRectangle(box: Box): void {
    // No state is passed on for a rectangle, so it is rebuilt at every call, and bands that follow
    // it are not taken for already shown.
    const rectangle = this.band(box)
    rectangle.style.border = `1px dashed ${style.FrameSelectBarColor}`
    this.show([rectangle])
  }

  /** A band in every window. A border that is out of view has no handle. */
  showBands(boxes: readonly Box[], hasBorder: readonly [left: boolean, right: boolean]): void {
    // The mask colour belongs to the key, so bands in the same place are still rebuilt when it
    // changes.
    const state = JSON.stringify([boxes, hasBorder, style.MaskBGColor])
    if (state === this.state) return
    const bands = boxes.map((box) => this.band(box))
    // Handles and the close button go on the first window's band. Without any window there is
    // none, hence the `?.` below.
    const [main] = bands
    if (hasBorder[0]) main?.append(this.border('select-rect-border1', 'left'))
    if (hasBorder[1]) main?.append(this.border('select-rect-border2', 'right'))
    main?.append(this.closeButton())
    this.show(bands, state)
  }

  Hide(): void {
    // Without this reset, showing the same bands again would return early and leave the removed
    // layer out of the page.
    this.state = ''
    this.layer.remove()
  }

  private show(parts: HTMLElement[], state = '') {
    this.state = state
    this.layer.replaceChildren(...parts)
    if (!this.layer.isConnected) this.canvas.after(this.layer)
  }

  private band({ left, right, top, bottom }: Box): HTMLElement {
    // At a ratio of 2, a band 300 canvas pixels wide gets a width of 150px.
    const px = (length: number) => `${length / GetDevicePixelRatio()}px`
    return element('select-rect', {
      ...absolute,
      left: px(left),
      top: px(top),
      width: px(right - left),
      height: px(bottom - top),
      background: style.MaskBGColor,
    })
  }

  private border(className: string, side: 'left' | 'right'): HTMLElement {
    const background = style.FrameSelectBarColor
    const line = element(className, { ...absolute, [side]: '0', width: '1px', height: '100%' })
    // Half the button's size is taken off both ways, so the circle of 16 pixels sits around the
    // line at half the band's height.
    const grip = element('select-rect-border-resizebtn', {
      ...absolute,
      top: `calc(50% - ${BUTTON / 2}px)`,
      left: `${-BUTTON / 2}px`,
      borderRadius: '50%',
      background,
    })
    grip.innerHTML = icon('M6.5 5 3.5 8l3 3M9.5 5l3 3-3 3')
    line.style.background = background
    line.append(grip)
    return line
  }

  private closeButton(): HTMLElement {
    // The layer passes its `pointerEvents: 'none'` down to its content; `auto` takes the button
    // out of that, or its clicks would go through to the canvas.
    const look = { ...absolute, top: '0', right: '0', cursor: 'pointer', pointerEvents: 'auto' }
    const button = element('select-rect-closeBtn', look)
    button.style.background = style.FrameSelectBarColor
    button.title = '关闭'
    button.innerHTML = icon('m5 5 6 6M11 5l-6 6')
    button.addEventListener('click', this.close)
    return button
  }
}
