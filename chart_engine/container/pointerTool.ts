import { GetDevicePixelRatio } from '../pixel'
import type { Pen } from '../types'

/** A place on the chart. */
export interface PointerPosition {
  /** Canvas pixels. */
  x: number
  y: number
  /** CSS pixels, as the event gives them. */
  clientX: number
  clientY: number
}

/**
 * Something on a chart that the pointer can take hold of. A press goes to the first tool that takes
 * it, and every move until the release goes to that tool.
 */
export interface PointerTool {
  /** True takes the press. */
  press(at: PointerPosition, event: MouseEvent): boolean
  drag?(at: PointerPosition, event: MouseEvent): void
  release?(at: PointerPosition | null, event: MouseEvent): void
  /** The shape of the pointer over the tool; null where it has none. */
  hover?(at: PointerPosition): string | null
  /** The id of an icon marker under the pointer. */
  markerAt?(at: PointerPosition): string | undefined
  /** Part of what is drawn above the titles. */
  Draw?(pen: Pen): void
  /** True when it made use of the key. */
  key?(event: KeyboardEvent): boolean
  dispose?(): void
}

/** Where an event happened on the chart. */
export function positionOf(canvas: HTMLElement, event: MouseEvent): PointerPosition {
  const { left, top } = canvas.getBoundingClientRect()
  const ratio = GetDevicePixelRatio()
  const { clientX, clientY } = event
  return { x: (clientX - left) * ratio, y: (clientY - top) * ratio, clientX, clientY }
}
