import type { KLineFrame } from '../frame/klineFrame'
import type { SlotRange, ValueScale } from '../types'
import { hairline } from './strokes'

/** What a bar painter needs to place bars, computed once a draw. */
export interface BarGeometry {
  /** Index of the first bar to draw and of the one behind the last. */
  start: number
  end: number
  /** Centre of bar i: `origin + i * slot`. */
  origin: number
  slot: number
  /** Whole pixels. */
  bodyWidth: number
  wickWidth: number
  scale: ValueScale
}

/** Wide bodies are as odd or as even as their wicks, which then stand in the middle. */
function wholeWidth(width: number, wick: number): number {
  const whole = Math.max(1, Math.round(width))
  return whole > 3 && (whole - wick) % 2 !== 0 ? whole - 1 : whole
}

/** `lead` is the number of main bars before the first one of a series that begins later. */
export function barGeometry(
  frame: KLineFrame,
  length: number,
  slots: SlotRange,
  lead = 0,
): BarGeometry {
  const { slot, width } = frame.layout()
  const offset = frame.viewport.offset - lead
  const wickWidth = Math.min(hairline(), Math.max(1, Math.round(width)))
  return {
    start: Math.max(0, offset + slots.from),
    end: Math.min(length, offset + slots.to),
    origin: frame.firstEdge() + (0.5 - offset) * slot,
    slot,
    bodyWidth: wholeWidth(width, wickWidth),
    wickWidth,
    scale: frame.valueScale(),
  }
}
