import type { RedrawLevel } from '../types'

const RANK: Record<RedrawLevel, number> = { cursor: 0, light: 1, full: 2 }

const higher = (a: RedrawLevel | null, b: RedrawLevel) => (a && RANK[a] > RANK[b] ? a : b)

/** Live data wait this long for further ones, in ms. */
const THROTTLE = 30

/**
 * Merges all wishes to redraw into one draw of the highest level asked for. What the user does is
 * drawn with the next frame, live data after the throttle. A window that nobody sees gets no
 * frames: there, all that has come is drawn once, with the first frame that it is shown in.
 */
export class RedrawTimer {
  private timer: ReturnType<typeof setTimeout> | null = null
  private frame: number | null = null
  private timerLevel: RedrawLevel | null = null
  private frameLevel: RedrawLevel | null = null

  constructor(private readonly draw: (level: RedrawLevel) => void) {}

  /** A draw is still to come. */
  get isPending(): boolean {
    return this.timer !== null || this.frame !== null
  }

  /** Draws new data. The first wish starts the throttle, later ones join it. */
  wish(level: RedrawLevel, delay = THROTTLE): void {
    if (document.hidden) return this.nextFrame(level)
    this.timerLevel = higher(this.timerLevel, level)
    this.timer ??= setTimeout(() => this.run(this.timerLevel!), delay)
  }

  /** Draws in the next frame, for what the user does. */
  nextFrame(level: RedrawLevel): void {
    this.frameLevel = higher(this.frameLevel, level)
    this.frame ??= requestAnimationFrame(() => this.run(this.frameLevel!))
  }

  /** A draw of data includes what follows the pointer, but not the other way round. */
  private run(level: RedrawLevel) {
    const isPointerOnly = level === 'cursor'
    if (isPointerOnly) this.frame = this.frameLevel = null
    else {
      level = higher(this.timerLevel, higher(this.frameLevel, level))
      this.cancel()
    }
    this.draw(level)
  }

  cancel(): void {
    if (this.timer !== null) clearTimeout(this.timer)
    if (this.frame !== null) cancelAnimationFrame(this.frame)
    this.timer = this.timerLevel = this.frame = this.frameLevel = null
  }
}
