/*
 * Runs inside the measured page and offers the driver a global `bench` with two loads for the same
 * kind of pushes: the live quotes code in a Vue effect scope, or a bare socket that parses and
 * forgets. Both add to one counter, which `takePushes` reads and resets. For the first load
 * `connect` comes before `show` or `scroll`; `parseOnly` opens a socket of its own.
 */
import { createPinia, setActivePinia } from 'pinia'
import { effectScope, type EffectScope } from 'vue'
import type { SnapshotRecord } from '@/contract/security'
import type { QuoteServer } from '@/contract/servers'
import { initWebsocket, provideLiveRequests, type LiveRequests } from '@/market_data/live'
import { useLiveQuotes } from '@/market_data/live/useLiveQuotes'

setActivePinia(createPinia())
provideLiveRequests({
  getReal: () => Promise.resolve({}),
  cacheHqTypeCode: () => {},
} as Partial<LiveRequests> as LiveRequests)

let scope: EffectScope | undefined
let pushes = 0
let sum = 0

const frame = () => new Promise((done) => requestAnimationFrame(done))

export const bench = {
  connect(wsServer: QuoteServer[], login: string) {
    Object.assign(globalThis, { login })
    initWebsocket({ wsServer })
  },

  /** A board that reads a price of each push. */
  show(codes: string[]) {
    // The former board's effects stop first; otherwise it would go on counting beside the new one.
    scope?.stop()
    scope = effectScope()
    scope.run(() =>
      useLiveQuotes<SnapshotRecord>(() => codes, {
        onQuotes(records) {
          pushes += records.length
          for (const { last_px } of records) sum += last_px ?? 0
        },
      }),
    )
  },

  /** Shows one window of the list after another, a frame each, as in scrolling. */
  async scroll(codes: string[], rows: number, steps: number) {
    for (let step = 0; step < steps; step++) {
      // With 1,000 codes and 200 rows, step 21 begins at 777 and step 22 at 814 % 800 = 14. The
      // list must be longer than `rows`.
      const first = (step * 37) % (codes.length - rows)
      this.show(codes.slice(first, first + rows))
      await frame()
    }
    scope?.stop()
    scope = undefined
  },

  /** The least that any client does: the same frames, parsed and thrown away. */
  parseOnly(address: string, codes: string[]) {
    const socket = new WebSocket(address)
    socket.onmessage = ({ data }: MessageEvent<string>) => {
      const frame = JSON.parse(data) as { data: { snapshot?: object } }
      // One key of the snapshot is left out: 201 keys are 200 pushes.
      if (frame.data.snapshot) pushes += Object.keys(frame.data.snapshot).length - 1
      else if (codes.length) {
        // A first frame without a snapshot is the cue to subscribe; `splice` empties the list, so
        // this happens once.
        const data = codes.splice(0).map((key) => key.split('.').reverse())
        const body = { prod_grp: { field: ['hq_type_code', 'prod_code'], data }, sub_type: 1 }
        socket.send(JSON.stringify({ req: { funcid: 4001, body } }))
      }
    }
  },

  takePushes() {
    const count = pushes
    pushes = 0
    return count
  },
}

Object.assign(globalThis, { bench })
