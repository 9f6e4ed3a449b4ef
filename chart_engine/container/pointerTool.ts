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

export type PressEvent = MouseEvent | TouchEvent

/**
 * Something on a chart that the pointer can take hold of. A press goes to the first tool that takes
 * it, and every move until the release goes to that tool.
 */
export interface PointerTool {
  /** Fingers can use the tool as the mouse does. */
  readonly isTouchable?: boolean
  /** True takes the press. */
  press?(at: PointerPosition, event: PressEvent): boolean
  drag?(at: PointerPosition): void
  release?(): void
  /** True when the tool has a menu for the right button there. */
  openMenu?(at: PointerPosition): boolean
  /** The shape of the pointer over the tool; null where it has none. */
  hover?(at: PointerPosition): string | null
  /** The id of an icon marker under the pointer. */
  markerAt?(at: PointerPosition): string | undefined
  /** Part of what is drawn above the titles. */
  Draw?(pen: Pen): void
  /** At present `Draw` has nothing to draw. */
  readonly isIdle?: boolean
  /** True when the tool made use of the key. */
  key?(event: KeyboardEvent): boolean
  dispose?(): void
}

/** Shorter moves do nothing, in CSS pixels. */
export const LEAST_MOVE = 5

export const isFarFrom = (a: PointerPosition, b: PointerPosition): boolean =>
  Math.max(Math.abs(a.clientX - b.clientX), Math.abs(a.clientY - b.clientY)) >= LEAST_MOVE

export const isRightButton = (event: PressEvent): boolean => 'button' in event && event.button === 2

/** Where an event happened on the chart. */
export function positionOf(canvas: HTMLElement, event: MouseEvent | Touch): PointerPosition {
  const { left, top } = canvas.getBoundingClientRect()
  const ratio = GetDevicePixelRatio()
  const { clientX, clientY } = event
  return { x: (clientX - left) * ratio, y: (clientY - top) * ratio, clientX, clientY }
}
