import type { RedrawLevel } from '../types'

const RANK: Record<RedrawLevel, number> = { cursor: 0, light: 1, full: 2 }

/** Wishes for a draw of data wait this long for further ones, in ms. */
const THROTTLE = 30

/**
 * Merges all wishes to redraw into one draw of the highest level asked for. What follows the
 * pointer is drawn with the next frame, data after the throttle.
 */
export class RedrawTimer {
  private timer: ReturnType<typeof setTimeout> | null = null
  private frame: number | null = null
  private level: RedrawLevel = 'cursor'

  constructor(private readonly draw: (level: RedrawLevel) => void) {}

  get isPending() {
    return this.timer !== null
  }

  wish(level: RedrawLevel, delay = THROTTLE): void {
    if (level === 'cursor') {
      this.frame ??= requestAnimationFrame(() => {
        this.frame = null
        this.draw('cursor')
      })
      return
    }
    if (RANK[level] > RANK[this.level]) this.level = level
    this.timer ??= setTimeout(() => this.run(), delay)
  }

  /** Draws of data include what follows the pointer. */
  private run() {
    const level = this.level
    this.cancel()
    this.draw(level)
  }

  cancel(): void {
    if (this.timer !== null) clearTimeout(this.timer)
    if (this.frame !== null) cancelAnimationFrame(this.frame)
    this.timer = null
    this.frame = null
    this.level = 'cursor'
  }
}
