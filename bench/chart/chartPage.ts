import { sheetFile } from '@/components/common/export/sheetFile'
import { fixedColumns } from '@/components/quotes/charts/export/exportColumns'
import { formatToolbarExportTable } from '@/components/quotes/charts/export/exportTable'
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
  async run(kind: 'tick' | 'scroll' | 'cursor', frames: number): Promise<number> {
    const before = chart!.drawn?.() ?? 0
    for (let i = 0; i < frames; i++) {
      // Within the day's range, as most trades are: the scale stays.
      if (kind === 'tick') chart!.tick(16.7 + (i % 7) / 100, 2e7 + i * 1e4)
      else if (kind === 'cursor') chart!.point?.(100 + 3 * i)
      else chart!.scroll(i % 200 < 100 ? 1 : -1)
      await nextFrame()
    }
    return chart!.drawn && kind !== 'cursor' ? chart!.drawn() - before : frames
  },

  /** Makes the workbook of so many bars. */
  export(count: number) {
    const rows = Array.from({ length: count }, (_, i) => {
      const close = 10 + i / 1000
      return { date: 20240102, preclose: 10, open: 10, high: close, low: 9, close, volume: i }
    })
    const columns = fixedColumns('KLINE', false)
    sheetFile([...formatToolbarExportTable(rows, { time: 'together', columns })])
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
