import type { EventRegistration, Pen, PriceBar, WindowFrame } from '../types'

/** What a title tells its listener: which outputs it wrote, and where it begins. */
export interface TitleResult {
  Name: string
  Identify: number
  /** CSS pixels. */
  position: { x: number; y: number }
}

/** Writes one line at the top of a window, for the point under the cursor. */
export interface ChartTitle<Container> {
  readonly ClassName: string
  Frame: WindowFrame
  /** Drawn again with every move of the cursor. */
  IsDynamic: boolean
  IsShow: boolean
  CursorIndex: number
  OnDrawEvent?: EventRegistration | null
  Draw(pen: Pen, container: Container): TitleResult | null
}

/** Tells the listener of a title which point it speaks of. */
export function tellListener(
  title: Pick<ChartTitle<never>, 'OnDrawEvent'>,
  point: PriceBar | undefined,
): void {
  const listener = title.OnDrawEvent?.Callback as ((...payload: unknown[]) => void) | undefined
  listener?.(title.OnDrawEvent, point ?? null, title)
}
