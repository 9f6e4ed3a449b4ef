/*
 * Keeps the user's choice of an implied rate curve and turns it into the code of the block to
 * load. The stored record is checked against the offered lists, and the block's code is put
 * together from the three items that result. A new choice is written back to the same record, from
 * which everything else is computed again. Choices and ticked chart lines are also reported as
 * usage events.
 */
import { computed } from 'vue'
import { useStored } from '@/app_shell/storage/useStored'
import { usageTracker } from '@/app_shell/tracking/usageTracker'
import type { SeriesLine } from '@/components/quotes/charts/series/types'
import type { StockCodeKey } from '@/contract/security'
import { keyOf } from '@/dictionaries/identity/securities'
import { words } from '@/dictionaries/words'

export const impliedLines: SeriesLine[] = [
  {
    id: 'fcImpliedRate',
    name: '外币隐含利率',
    businessType: 5,
    color: '--implied-rate-chart-color1',
  },
  { id: 'rmbRate', name: '人民币利率', businessType: 4, color: '--implied-rate-chart-color2' },
]

interface Item {
  value: string
  name: string
}

/**
 * Object.entries keeps the written order for keys like these, so the first one written is the
 * fallback of its list.
 */
const itemsOf = (names: Record<string, string>) =>
  Object.entries(names).map(([value, name]): Item => ({ value, name }))

/** What a curve is made from, by the names under which the choices are stored. */
export const choices = {
  currencyTab: {
    label: '货币',
    list: words('USD EUR HKD JPY GBP').map((value): Item => ({ value, name: value })),
  },
  rmbRateTab: {
    label: '人民币利率',
    list: itemsOf({ S: 'SHIBOR', '3S': 'SHIBOR3M利率互换收盘曲线', '7R': 'FR007利率互换收盘曲线' }),
  },
  spotRateTab: { label: '即期汇率', list: itemsOf({ CPR: '中间价', MQR: '即期询价报价均值' }) },
}

type ChoiceName = keyof typeof choices

/** The user's curve. Each choice that is not offered gives way to the first that is. */
export function useImpliedCurve() {
  // The record may be partial, hold null or name items that are gone, so it is read through itemOf
  // and not directly.
  const stored = useStored<Partial<Record<ChoiceName, Item>>>(
    'impliedRateSelectedParam',
    {},
    { per: 'user' },
  )

  function itemOf(name: ChoiceName) {
    const { list } = choices[name]
    // Only the value is compared, and the item comes from the list, so a stored name that has
    // since changed is not shown.
    return list.find(({ value }) => value === stored.value[name]?.value) ?? list[0]!
  }
  const chosen = computed(() => ({
    currencyTab: itemOf('currencyTab'),
    rmbRateTab: itemOf('rmbRateTab'),
    spotRateTab: itemOf('spotRateTab'),
  }))

  // Undefined until the record is read, as the defaults would otherwise name a curve that the user
  // did not choose. Afterwards USD, CPR and 3S give USD.IIR.CPR3S.C.XBFX: the spot rate comes
  // before the yuan rate, with nothing between them.
  const block = computed(() => {
    const { currencyTab: currency, rmbRateTab: rate, spotRateTab: spot } = chosen.value
    return stored.isRead.value
      ? `${currency.value}.IIR.${spot.value}${rate.value}.C.XBFX`
      : undefined
  })

  function choose(name: ChoiceName, item: Item) {
    // All three items are written, so a fallback in use is stored along with the new choice. This
    // comes before the event, which takes its names from the updated choice.
    stored.value = { ...chosen.value, [name]: item }
    void usageTracker.trackFxImpliedInterestRateSelectVariety({
      eventName: 'fx_implied_interest_rate_select_variety',
      interest_rate_type: chosen.value.rmbRateTab.name,
      fx_rate_type: chosen.value.spotRateTab.name,
      currency_pair: chosen.value.currencyTab.name,
    })
  }

  return { chosen, block, choose }
}

/** The user has ticked other lines in one of the charts. */
export const reportLines = (chart: string, names: readonly string[], tenor?: StockCodeKey) =>
  void usageTracker.trackFxImpliedInterestRateQuoteChartOperate({
    operation_type: names.join('、'),
    operation_variety: chart,
    ...(tenor && { stock_code: keyOf(tenor), stock_name: tenor.prod_name }),
  })
