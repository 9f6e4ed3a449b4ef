import { REDaror } from '../facade/redaror'
import type { ChartOption } from '../types'

/**
 * A drawing context that counts its calls by name and keeps what is written; it draws nothing and measures nothing.
 */
export function stubCanvas(written: string[] = []): Map<string, number> {
  const calls = new Map<string, number>()
  const count = (name: string, [text]: unknown[]) => {
    calls.set(name, (calls.get(name) ?? 0) + 1)
    if (name === 'fillText') written.push(String(text))
    return name === 'measureText' ? { width: 10 } : undefined
  }
  const pen = new Proxy({} as Record<string, unknown>, {
    get: (state, name: string) => state[name] ?? ((...args: unknown[]) => count(name, args)),
  })
  HTMLCanvasElement.prototype.getContext = (() => pen) as never
  return calls
}

/** A chart in an element of its own. */
export function openChart(option: ChartOption, width = 860, height = 500): REDaror {
  const host = document.createElement('div')
  host.style.width = `${width}px`
  host.style.height = `${height}px`
  document.body.append(host)
  const chart = REDaror.Init(host)
  chart.SetOption(option)
  return chart
}
