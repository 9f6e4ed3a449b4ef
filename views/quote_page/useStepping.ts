import { answerTo } from '@/app_shell/keys/commands'
import { settleChoice, useCommonStore } from '@/app_shell/store/common'
import { zuf } from '@/app_shell/zuf'
import { useListener } from '@/components/common/useListener'
import type { StockCodeKey } from '@/contract/security'
import {
  getStockCodeKey,
  isEqualStock,
  isStockExist,
  keyOf,
} from '@/dictionaries/identity/securities'
import { reportStep } from './reports'
import { createBursts } from './requestBursts'

/** The list's entry so many places on, around its ends; the first one when the security is not in it. */
export function neighbour(
  list: readonly StockCodeKey[],
  security: StockCodeKey,
  offset: number,
): StockCodeKey | undefined {
  const index = isStockExist(list, security)
  return index < 0 ? list[0] : list[(index + offset + list.length) % list.length]
}

/** Lists come with codes alone. */
async function complete(entry: StockCodeKey): Promise<StockCodeKey> {
  const security = getStockCodeKey(entry)
  const key = keyOf(security)
  const { cache, quote } = zuf.api.fin
  const [type, real] = await Promise.all([
    security.hq_type_code || cache.getHqTypeCode(key),
    security.prod_name
      ? undefined
      : quote.getReal({ en_prod_code: key, fields: 'prod_name,hq_type_code' }),
  ])
  security.hq_type_code = type ?? ''
  security.prod_name ||= real?.[key]?.prod_name
  return security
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
  /** Where the user has got to, while the page still shows an earlier one. */
  let target: StockCodeKey | undefined
  let lastStep: Promise<void> | undefined

  async function step(offset: number) {
    // From what was chosen otherwise, though the page does not show it yet.
    if (!target) settleChoice()
    const next = neighbour(common.currProductList, target ?? common.stockCodeKey, offset)
    if (!next) return
    reportStep(common.stockCodeKey, listName())
    target = next
    const security = await complete(next)
    if (target !== next) return
    // The list that led here stays as it is.
    await common.updateStockCodeKey(Object.assign(security, { isWheel: true }), {
      isWanted: isActive,
    })
    if (isEqualStock(target, next)) target = undefined
  }

  const zoom = (key: 'UPARROW' | 'DOWNARROW') => zuf.channel.publish('TrendTick/zoomTick', key)
  const requests = {
    previous: () => (lastStep = step(-1)),
    next: () => (lastStep = step(1)),
    zoomIn: () => zoom('UPARROW'),
    zoomOut: () => zoom('DOWNARROW'),
  }
  const bursts = createBursts()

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
    else bursts.ask(request, event.timeStamp)
  }

  function turn({ deltaY, target, timeStamp }: WheelEvent) {
    if (!isActive() || !deltaY || !page()?.contains(target as Node)) return
    bursts.ask(deltaY < 0 ? requests.previous : requests.next, timeStamp)
  }

  useListener(document, 'keydown', press)
  useListener(document, 'wheel', turn, { passive: true })

  return {
    /** Ends when the page shows where the user has got to; nothing if it does already. */
    arrival() {
      bursts.fulfil()
      return target && lastStep
    },
  }
}
