import type { Page } from 'puppeteer-core'

/** What a page spends. Times are those of its main thread on the processor: what else the machine does is left out. */
export async function metersOf(page: Page) {
  const session = await page.createCDPSession()
  await session.send('Performance.enable', { timeDomain: 'threadTicks' })

  async function metric(wanted: string) {
    const { metrics } = await session.send('Performance.getMetrics')
    return metrics.find(({ name }) => name === wanted)!.value
  }

  /** Milliseconds so far. */
  const time = async () => (await metric('TaskDuration')) * 1000

  return {
    time,

    /** Milliseconds while the work goes on. */
    async timeOf(work: () => Promise<unknown>) {
      const before = await time()
      await work()
      return (await time()) - before
    },

    /** Megabytes that are not garbage. */
    async heap() {
      // Some garbage is only let go of once other garbage has gone.
      await session.send('HeapProfiler.collectGarbage')
      await session.send('HeapProfiler.collectGarbage')
      return (await metric('JSHeapUsedSize')) / 1e6
    },
  }
}

export type Meters = Awaited<ReturnType<typeof metersOf>>
