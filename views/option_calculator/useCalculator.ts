/*
 * Holds the state of the option calculator and keeps it consistent while answers arrive. A choice
 * or a change of mode loads into `paramInfo`, the curve loads its rate beside it, and `calculate`
 * waits for both before it asks for a price. Terms, rates and prices each have their own `asking`,
 * so that a newer request outdates only its own kind. Several watchers are synchronous, because
 * later steps in the same call rely on what they set.
 */
import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { useStored } from '@/app_shell/storage/useStored'
import { usageTracker } from '@/app_shell/tracking/usageTracker'
import { logFailure } from '@/app_shell/utils/logFailure'
import { useAsOfToday } from '@/components/common/dates/useTimeRange'
import { latestOnly } from '@/components/common/load/latestOnly'
import { isCurrency } from '@/components/quotes/charts/menus/classes'
import type { StockCodeKey } from '@/contract/security'
import { handleFloatingNumber } from '@/dictionaries/format/numbers'
import { todayYmd } from '@/dictionaries/time/dates'
import {
  DEFAULT_CURVE,
  modelsOf,
  modes,
  riskfreeRateList,
  TYPED_RATE,
  TYPED_VOLATILITY,
} from './choices'
import { defaultParameters, pricingRequest, type Subject } from './pricing'
import { priceOf, priceOption, rateOf, termsOf, underlyingOf } from './requests'

export const NO_UNDERLYING = '标的名称不能为空'

/** The terms of one option as the user describes it, and what the server makes of them. */
export function useCalculator() {
  const paramInfo = reactive(defaultParameters())
  // Moves the start date on at midnight only if it still is the former today; another date is the
  // user's own.
  watch(useAsOfToday(todayYmd), (today, before) => {
    if (paramInfo.startDate === before) paramInfo.startDate = today
  })
  const mode = shallowRef(modes[0]!)
  /** An underlying that was searched for, or a listed option. */
  const chosen = shallowRef<{ security?: StockCodeKey; option?: Subject['underlying'] }>({})
  const underlyingName = ref('')
  const result = shallowRef<Partial<Record<string, number>>>()
  const message = ref('')
  let requestCode = ''
  /** The user has given the price of the underlying himself since he chose it, even if that is still to come. */
  let isPriceTyped = false
  // The latest load, kept so that `calculate` can wait for it.
  let loading: Promise<void> | void

  /** Asks for one kind of thing: only its newest answer counts, and a failure is told to the user. */
  function asking(failure: string) {
    const requests = latestOnly()
    // Does not reject when the request fails: the failure ends up in `message`. Callers that wait
    // for it must therefore check the state themselves, as `calculate` does with `lacksRate`.
    async function ask<T>(request: Promise<T>, take: (answer: T) => void) {
      const handle = requests.begin()
      // Clears only the message of its own kind; another kind's failure stays to be read.
      if (message.value === failure) message.value = ''
      try {
        const answer = await request
        if (requests.end(handle)) take(answer)
      } catch (error) {
        logFailure('The option calculator has no answer', error)
        // An outdated request that fails is logged, but not shown.
        if (requests.end(handle)) message.value = failure
      }
    }
    return { ask, cancel: requests.cancel }
  }
  const terms = asking('标的数据未能加载')
  const rates = asking('无风险利率未能加载')
  const prices = asking('计算失败，请检查参数后重试')

  // An Asian option always takes two rates and a listed one never does; otherwise it depends on
  // whether the security is a currency.
  const isForeign = computed(() => {
    const { security } = chosen.value
    return !!mode.value.isAsian || (!mode.value.isListed && !!security && isCurrency(security))
  })

  const models = computed(() => modelsOf[mode.value.isAsian ? 'S' : paramInfo.currentUseWay]!)
  // Synchronous, so that a model of the former list never goes out with a new style. Going from
  // "E" to "A" sets 2.
  watch(models, ([usual]) => (paramInfo.currentCalculationModel = usual!.value), { flush: 'sync' })
  // Asian options hide the style, so it is put back to "E", and the models fit again when the user
  // leaves that mode.
  watch(mode, ({ isAsian }) => isAsian && (paramInfo.currentUseWay = 'E'), { flush: 'sync' })

  // The key of a curve, or a rate that was typed.
  const stored = useStored<string | number | undefined>('optionPricingCalculatorData', undefined)
  const remembered = stored.value || DEFAULT_CURVE
  const isCurve = riskfreeRateList.some(({ value }) => value === remembered)
  const riskfreeRate = ref(isCurve ? String(remembered) : TYPED_RATE)
  // The key of a curve is not a number and gives 0; a typed 2.5 gives 2.5.
  paramInfo.qspOptionRiskfreeRate = Number(remembered) || 0
  const loadRate = () =>
    rates.ask(rateOf(riskfreeRate.value), (rate) => (paramInfo.qspOptionRiskfreeRate = rate))
  // Zero stands for a rate not loaded yet. A typed rate may be zero, and foreign options do not
  // use this one.
  const lacksRate = () =>
    !isForeign.value && riskfreeRate.value !== TYPED_RATE && !paramInfo.qspOptionRiskfreeRate
  watch(
    riskfreeRate,
    (curve) => {
      // A curve's rate still on its way would otherwise overwrite the typed one.
      if (curve === TYPED_RATE) return rates.cancel()
      stored.value = curve
      // Without this, the rate of the former curve could be priced under the new one.
      paramInfo.qspOptionRiskfreeRate = 0
      void loadRate()
    },
    { immediate: true },
  )

  const awaitUnderlying = () => (isPriceTyped = false)

  function typePrice(price: number) {
    isPriceTyped = true
    paramInfo.qspOptionSpotPx = price
  }

  // Prices from the server come in through here, so that they give way to one that the user typed.
  const proposePrice = (price: number) => isPriceTyped || (paramInfo.qspOptionSpotPx = price)

  /** Loads the price of the underlying, and of a listed option all its terms. */
  function load() {
    const { security, option } = chosen.value
    if (security) return terms.ask(priceOf(security), proposePrice)
    if (!option) return void (message.value = NO_UNDERLYING)
    // Both answers are needed; if one fails, none of the terms change.
    return terms.ask(Promise.all([termsOf(option), underlyingOf(option)]), ([row, { style }]) => {
      underlyingName.value = row.ulaname
      proposePrice(Number(row.closeprice))
      // Setting `currentUseWay` makes the watcher above choose the model, so the model is not set
      // here.
      Object.assign(paramInfo, {
        endDate: row.expirationdate.slice(0, 10),
        exercisePrice: Number(row.strikeprice),
        currentOptionType: row.contracttype === '认购' ? '0' : '1',
        currentUseWay: style,
      })
    })
  }

  function refresh() {
    isPriceTyped = false
    return (loading = load())
  }

  // Starts over for another underlying. A pricing still under way is cancelled first, since its
  // result would belong to the former one.
  function choose(next: typeof chosen.value) {
    prices.cancel()
    chosen.value = next
    requestCode = next.option?.prod_code ?? requestCode
    underlyingName.value = next.security?.prod_name ?? ''
    if (next.option) isPriceTyped = false
    // The old price must not stand while the new one loads. If the user typed one and no option is
    // chosen, this leaves it alone.
    proposePrice(0)
    result.value = undefined
    message.value = ''
    return (loading = load())
  }

  function changeMode() {
    prices.cancel()
    result.value = undefined
    // The other modes let the user change what a contract has fixed.
    if (mode.value.isListed && chosen.value.option) void choose(chosen.value)
  }
  // Synchronous, so that no price is seen under a mode it was not made for.
  watch(mode, changeMode, { flush: 'sync' })

  async function price() {
    // Copied before the wait below, so that edits made meanwhile do not mix into the request.
    const asked = { ...paramInfo }
    const kind = { isForeign: isForeign.value, isAsian: mode.value.isAsian }
    const { security, option } = chosen.value
    // A listed option is priced as an option on its underlying, which has to be asked for first; a
    // searched security is itself the underlying.
    const underlying = security ?? (await underlyingOf(option!)).underlying
    return priceOption(pricingRequest(asked, { underlying, ...kind }))
  }

  async function calculate() {
    if (!underlyingName.value) return void (message.value = NO_UNDERLYING)
    result.value = undefined
    // Lets a price that is still loading arrive before the terms are copied.
    await loading
    // A rate that failed earlier gets one more try; if it is still missing, `message` already says
    // so and nothing is priced.
    if (lacksRate()) await loadRate()
    if (lacksRate()) return
    await prices.ask(price(), (answer) => {
      result.value = answer
      const volatility = answer.qsp_option_vol_rate
      // Shows the volatility the server used, 0.2345 as 23.45, but never over a typed one.
      if (paramInfo.currentVolatilityType !== TYPED_VOLATILITY && volatility !== undefined)
        paramInfo.qspOptionEvolType = handleFloatingNumber(100 * volatility)
    })
    // Stays blank until a listed option has been chosen, and nothing is tracked until then.
    if (!requestCode) return
    void usageTracker.trackOptionPricingCalculation({
      eventName: 'option_pricing_calculation',
      stock_code: requestCode,
      subject_name: underlyingName.value,
      risk_free_interest_rate: `${paramInfo.qspOptionRiskfreeRate}%`,
      historical_volatility: paramInfo.qspOptionEvolType,
      pricing_calculation: '点击计算按钮',
    })
  }

  // Remembered as a number, which matches no curve, so the next start takes it for a typed rate.
  const typeRate = (rate: number) => (stored.value = paramInfo.qspOptionRiskfreeRate = rate)

  const state = {
    paramInfo,
    mode,
    chosen,
    models,
    isForeign,
    riskfreeRate,
    underlyingName,
    result,
    message,
  }
  return { ...state, choose, awaitUnderlying, refresh, typePrice, typeRate, calculate }
}
