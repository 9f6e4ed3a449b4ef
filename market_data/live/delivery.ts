/** Takes all records that have come since the last frame, in their order, and the codes that they are of. */
export type Receive<T extends object = object> = (records: T[], keys: string[]) => void

/** Takes one record of a code. */
export type Take = (key: string, record: object) => void

/** A frame of the screen. A timer, because asking for frames makes the page paint although nothing has changed. */
const FRAME = 16

const waiting = new Set<Subscriber>()
let count = 0

/** Runs the work and leaves its error to the page's error log, so that nobody else's quotes are lost. */
export function guarded(work: () => void) {
  try {
    work()
  } catch (error) {
    queueMicrotask(() => {
      throw error
    })
  }
}

function deliverAll() {
  const due = [...waiting]
  waiting.clear()
  for (const subscriber of due) subscriber.deliver()
}

export interface SubscriberOptions {
  /** Hears that the connection was gone, so that pushes may be missing. */
  onReturn?: () => void
  /** The premium rates that the subscriber shows. */
  rateTypes?: readonly number[]
}

/** One who wants some codes. A burst of pushes reaches it as one delivery a frame. */
export class Subscriber {
  /** Never given twice, so a late release hits nobody else. */
  readonly id = ++count
  readonly onReturn?: () => void
  readonly rateTypes: readonly number[]
  private records: object[] = []
  private keys: string[] = []
  private isClosed = false

  constructor(
    private readonly receive: Receive,
    { onReturn, rateTypes = [] }: SubscriberOptions = {},
  ) {
    this.onReturn = onReturn
    this.rateTypes = rateTypes
  }

  add(key: string, record: object) {
    if (this.isClosed) return
    this.records.push(record)
    this.keys.push(key)
    if (!waiting.size) setTimeout(deliverAll, FRAME)
    waiting.add(this)
  }

  /** From now on nothing comes any more, also of what is on its way. */
  close() {
    this.isClosed = true
    this.records = []
    this.keys = []
  }

  deliver() {
    const { records, keys } = this
    if (!records.length) return
    this.records = []
    this.keys = []
    guarded(() => this.receive(records, keys))
  }

  /** Drops what is still on its way for a code. */
  withdraw(key: string) {
    if (!this.keys.includes(key)) return
    this.records = this.records.filter((_, i) => this.keys[i] !== key)
    this.keys = this.keys.filter((other) => other !== key)
  }
}
