import type { Page } from 'puppeteer-core'

/** The fields of all objects stand in one row of numbers; an object's first field is its type. */
interface HeapSnapshot {
  snapshot: { meta: { node_fields: string[]; node_types: [string[]] } }
  nodes: number[]
}

/** What a page spends. Times are those of its main thread on the processor: what else the machine does is left out. */
export async function metersOf(page: Page) {
  const session = await page.createCDPSession()
  await session.send('Performance.enable', { timeDomain: 'threadTicks' })

  async function metric(wanted: string) {
    const { metrics } = await session.send('Performance.getMetrics')
    return metrics.find(({ name }) => name === wanted)!.value
  }

  /** Milliseconds so far. */
  const time = async () => (await metric('ThreadTime')) * 1000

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

    /** Megabytes of the heap that are compiled code. It grows as functions are run again, and is no sign of a leak. */
    async compiledCode() {
      let text = ''
      session.on('HeapProfiler.addHeapSnapshotChunk', ({ chunk }) => (text += chunk))
      await session.send('HeapProfiler.takeHeapSnapshot')
      session.removeAllListeners('HeapProfiler.addHeapSnapshotChunk')
      const { snapshot, nodes } = JSON.parse(text) as HeapSnapshot
      const { node_fields: fields, node_types: types } = snapshot.meta
      const [code, size] = [types[0].indexOf('code'), fields.indexOf('self_size')]
      let bytes = 0
      for (let at = 0; at < nodes.length; at += fields.length)
        if (nodes[at] === code) bytes += nodes[at + size]!
      return bytes / 1e6
    },
  }
}

export type Meters = Awaited<ReturnType<typeof metersOf>>
