import type { Page } from 'puppeteer-core'

interface TraceEvent {
  name: string
  pid: number
  tid: number
  /** Microseconds, as all times here. */
  ts: number
  /** Time on the processor: what else runs on the machine does not count. */
  tdur?: number
}

/**
 * The time between the marks "press" and "loaded" that the work sets in the page, and its longest task between them; in
 * milliseconds.
 */
export async function traceBetweenMarks(page: Page, work: () => Promise<unknown>) {
  await page.tracing.start({ categories: ['toplevel', 'blink.user_timing'] })
  await work()
  const trace = Buffer.from((await page.tracing.stop())!).toString()
  const { traceEvents } = JSON.parse(trace) as { traceEvents: TraceEvent[] }
  const press = traceEvents.find(({ name }) => name === 'press')!
  const loaded = traceEvents.find(({ name }) => name === 'loaded')!
  const pauses = traceEvents
    .filter(({ name, pid, tid, ts }) => {
      const isTask = name.endsWith('RunTask') && pid === press.pid && tid === press.tid
      return isTask && ts > press.ts && ts < loaded.ts
    })
    .map(({ tdur = 0 }) => tdur)
  return { time: (loaded.ts - press.ts) / 1_000, pause: Math.max(...pauses) / 1_000 }
}
