import { charts, type MeasuredChart } from './chartAdapters'

/** The page in which `chart.ts` measures; it calls these functions. */

const host = document.getElementById('chart')!
host.style.width = '1200px'
host.style.height = '600px'

let chart: MeasuredChart | null = null

const nextFrame = () => new Promise((done) => requestAnimationFrame(done))

export const bench = {
  /** Draws a chart for the first time. */
  async open(name: keyof typeof charts) {
    chart = charts[name](host)
    for (let i = 0; i < 4; i++) await nextFrame()
  },

  visible: () => chart!.visible(),

  /** One change a frame; answers the number of frames drawn. */
  async run(kind: 'tick' | 'scroll', frames: number): Promise<number> {
    const before = chart!.drawn?.() ?? 0
    for (let i = 0; i < frames; i++) {
      if (kind === 'tick') chart!.tick(15 + (i % 7) / 100, 3e7 + i * 1e4)
      else chart!.scroll(i % 200 < 100 ? 1 : -1)
      await nextFrame()
    }
    return chart!.drawn ? chart!.drawn() - before : frames
  },

  close() {
    chart?.dispose()
    chart = null
    host.replaceChildren()
  },

  /** Opens and closes a chart, as changes of screen do. */
  async reopen(times: number) {
    for (let i = 0; i < times; i++) {
      chart = charts.devuzud(host)
      if (i % 20 === 0) await nextFrame()
      this.close()
    }
  },
}

Object.assign(window, { bench })
