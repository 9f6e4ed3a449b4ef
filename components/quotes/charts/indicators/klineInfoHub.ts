/** Where the prices of a chart of bars stand, for panels that draw beside it. */
export interface KlineFrameInfo {
  min?: number
  max?: number
  /** Vertical pixel positions of the lowest and the highest price. */
  sPoint?: number
  ePoint?: number
  /** The element from whose top those positions count. */
  area?: Element | null
  /** Brings a price of today to the adjustment of the bars. */
  adjust?: (price: number) => number
  /** The lowest price stands on top. */
  isFlipped?: boolean
}

type Listener = (info: KlineFrameInfo) => void

const listeners = new Map<number, Listener>()
let lastId = 0

/** The page's one place where charts tell panels of their price range. */
export const klineInfoHub = {
  klineInfo: {} as KlineFrameInfo,

  publish(info?: KlineFrameInfo): void {
    if (!info) return
    klineInfoHub.klineInfo = info
    for (const listener of listeners.values()) listener(info)
  },

  /** The listener is told at once what was published last. Answers the number that ends it. */
  subscribe(listener: Listener): Promise<number> {
    listener(klineInfoHub.klineInfo)
    listeners.set(++lastId, listener)
    return Promise.resolve(lastId)
  },

  unSubscribe(id: number): void {
    listeners.delete(id)
  },
}
