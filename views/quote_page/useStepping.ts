import { nextSecurity } from '@/app_shell/jumps/nextSecurity'
import { type Answers, answerTo } from '@/app_shell/keys/commands'
import { chosenSecurity, useCommonStore } from '@/app_shell/store/common'
import { zuf } from '@/app_shell/zuf'
import { useListener } from '@/components/common/useListener'
import type { StockCodeKey } from '@/contract/security'
import { getStockCodeKey, isStockExist } from '@/dictionaries/identity/securities'
import { reportStep } from './reports'

/** In ms. A turn of the wheel is many events, and counts once. */
const BURST = 50

/** The list's entry so many places on, around its ends; the first one when the security is not in it. */
export function neighbour(
  list: readonly StockCodeKey[],
  security: StockCodeKey,
  offset: number,
): StockCodeKey | undefined {
  const index = isStockExist(list, security)
  return index < 0 ? list[0] : list[(index + offset + list.length) % list.length]
}

async function nameOf(key: string) {
  const fields = 'prod_name,hq_type_code'
  return (await zuf.api.fin.quote.getReal({ en_prod_code: key, fields }))[key]?.prod_name
}

const belongsElsewhere = ({ target }: Event) =>
  target instanceof Element && target.closest('input, textarea, [role="dialog"]') !== null

export interface SteppingOptions {
  /** The user sees the page. */
  isActive: () => boolean
  page: () => HTMLElement | null
  /** The name of the list, for the report. */
  listName: () => string
}

/** Leads through the securities of the list from which the page was opened, by PageUp, PageDown and the wheel. */
export function useStepping({ isActive, page, listName }: SteppingOptions) {
  const common = useCommonStore()

  let askedAt = -Infinity
  let from = chosenSecurity()
  /** Of a burst the last request counts. When they were made decides what one is: a busy page hears a second's at once. */
  async function step(offset: number, time: number) {
    const isBurst = time - askedAt < BURST
    askedAt = time
    if (!isBurst) from = chosenSecurity()
    const next = neighbour(common.currProductList, from, offset)
    if (!next) return
    if (!isBurst) reportStep(common.stockCodeKey, listName())
    // The list that led here stays as it is.
    const security = Object.assign(getStockCodeKey(next), { isWheel: true })
    await common.updateStockCodeKey(security, { isWanted: isActive, nameOf })
  }

  const zoom = (key: 'UPARROW' | 'DOWNARROW') => zuf.channel.publish('TrendTick/zoomTick', key)
  const requests: Answers<(time: number) => unknown> = {
    previous: (time) => step(-1, time),
    next: (time) => step(1, time),
    zoomIn: () => zoom('UPARROW'),
    zoomOut: () => zoom('DOWNARROW'),
  }

  let isGoingOn = false
  /** A held key leads on as fast as the page follows, and no further once it is let go. */
  async function press(event: KeyboardEvent) {
    const request = isActive() && answerTo(event, requests)
    if (!request || belongsElsewhere(event) || (event.repeat && isGoingOn)) return
    isGoingOn = true
    try {
      await request(event.timeStamp)
    } finally {
      isGoingOn = false
    }
  }

  function turn({ deltaY, ctrlKey, target, timeStamp }: WheelEvent) {
    // With Ctrl a browser zooms.
    if (!isActive() || !deltaY || ctrlKey || !page()?.contains(target as Node)) return
    if (nextSecurity.isUnknown()) return
    void step(deltaY < 0 ? -1 : 1, timeStamp)
  }

  useListener(document, 'keydown', press)
  useListener(document, 'wheel', turn, { passive: true })
}
