import { nextSecurity } from '@/app_shell/jumps/choices'
import { answerTo } from '@/app_shell/keys/commands'
import { chosenSecurity, useCommonStore } from '@/app_shell/store/common'
import { runLatest } from '@/app_shell/store/runLatest'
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

  async function step(offset: number) {
    const next = neighbour(common.currProductList, chosenSecurity(), offset)
    if (!next) return
    reportStep(common.stockCodeKey, listName())
    // The list that led here stays as it is.
    const security = Object.assign(getStockCodeKey(next), { isWheel: true })
    await common.updateStockCodeKey(security, { isWanted: isActive, nameOf })
  }

  const zoom = (key: 'UPARROW' | 'DOWNARROW') => zuf.channel.publish('TrendTick/zoomTick', key)
  const requests = {
    previous: () => step(-1),
    next: () => step(1),
    zoomIn: () => zoom('UPARROW'),
    zoomOut: () => zoom('DOWNARROW'),
  }

  const burst = runLatest((request: () => unknown) => request(), BURST)
  let askedAt = -Infinity
  /** When the user made the requests decides what a burst is: a busy page hears those of a second at once. */
  function ask(request: () => unknown, time: number) {
    if (time - askedAt >= BURST) burst.hurry()
    askedAt = time
    nextSecurity.follow(burst.call(request).then(() => true))
  }

  let isGoingOn = false
  /** A held key leads on as fast as the page follows, and no further once it is let go. */
  async function goOn(request: () => unknown) {
    if (isGoingOn) return
    isGoingOn = true
    try {
      await request()
    } finally {
      isGoingOn = false
    }
  }

  function press(event: KeyboardEvent) {
    const request = isActive() && answerTo(event, requests)
    if (!request || belongsElsewhere(event)) return
    if (event.repeat) void goOn(request)
    else ask(request, event.timeStamp)
  }

  function turn({ deltaY, target, timeStamp }: WheelEvent) {
    if (!isActive() || !deltaY || !page()?.contains(target as Node)) return
    ask(deltaY < 0 ? requests.previous : requests.next, timeStamp)
  }

  useListener(document, 'keydown', press)
  useListener(document, 'wheel', turn, { passive: true })
}
