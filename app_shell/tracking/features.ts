import { Feature } from '@/dictionaries/features'

/** The screens whose charts report what is done with them. One without an event reports nothing. */
export const trackChartPlate: Partial<Record<number, { name: string; eventName?: string }>> = {
  [Feature.QuotePage]: { name: '个股详情', eventName: 'stockoverview_operate_detail' },
  [Feature.SecurityGrid]: { name: '多股同列', eventName: 'multishare_single_security_operation' },
  [Feature.WatchLists]: { name: '自选股管理', eventName: 'individual_quote_chart_operate' },
  [Feature.Shares]: { name: '沪深综合屏', eventName: 'hsis_quote_chart_operate' },
  [Feature.HongKongShares]: { name: '港股综合屏', eventName: 'hkis_quote_chart_operate' },
  [Feature.GoodsBoard]: { name: '商品报价牌', eventName: 'future_market_quote_chart_operate' },
  [Feature.AhPairs]: { name: 'AH对比', eventName: 'ah_compare_quote_chart_operate' },
  [Feature.AbPairs]: { name: 'AB对比', eventName: 'ab_compare_quote_chart_operate' },
  [Feature.PeriodGrid]: { name: '多周期' },
  [Feature.Funds]: { name: '基金综合屏', eventName: 'fundis_quote_chart_operate' },
  [Feature.GlobalIndices]: { name: '全部指数', eventName: 'global_index_quote_chart_operate' },
  [Feature.OtherIndices]: { name: '其他指数', eventName: 'qtzs_quote_chart_operate' },
  [Feature.OnshoreYuan]: { name: '在岸人民币', eventName: 'onshorermb_quote_chart_operate' },
  [Feature.CurrencyPairs]: { name: '人民币国际外汇', eventName: 'cfetsfx_quote_chart_operate' },
  [Feature.ChineseGoods]: {
    name: '中国商品综合屏',
    eventName: 'china_commodities_quote_chart_operate',
  },
  [Feature.Home]: { name: '首页' },
  [Feature.Board]: { name: '全部A股', eventName: 'quotation_listl_quote_chart_operate' },
  [Feature.Currencies]: { name: '外汇综合屏', eventName: 'fxis_quote_chart_operate' },
  [Feature.CrossRates]: { name: '国际交叉汇率', eventName: 'cross_rate_quote_chart_operate' },
  [Feature.ForeignFutures]: {
    name: '国际期货综合屏',
    eventName: 'international_futures_quote_chart_operate',
  },
  [Feature.GlobalGoods]: {
    name: '全球商品综合屏',
    eventName: 'global_commodities_quote_chart_operate',
  },
  [Feature.Connect]: { name: '沪深港通', eventName: 'hsgt_quote_chart_operate' },
  [Feature.BondBenchmarks]: { name: '利率债基准' },
  [Feature.MoneyMarket]: { name: '货币综合屏', eventName: 'moneyis_quote_chart_operate' },
  [Feature.OffshoreYuan]: { name: '离岸人民币', eventName: 'offshoreRMB_quote_chart_operate' },
  [Feature.BondLending]: { name: '债券借贷', eventName: 'bond_lending_quote_chart_operate' },
  [Feature.BondForwards]: { name: '债券远期', eventName: 'bond_forward_quote_chart_operate' },
  [Feature.BondIndices]: { name: '债券指数', eventName: 'bond_index_quote_chart_operate' },
  [Feature.RateSwaps]: { name: '利率互换', eventName: 'Interest_rate_swap_quote_chart_operate' },
  [Feature.YieldCurves]: {
    name: '债券收益率曲线',
    eventName: 'Bond_yield_curve_quote_chart_operate',
  },
  [Feature.CurrencyVolatilities]: {
    name: '外汇期权波动率',
    eventName: 'fx_option_volatility_quote_chart_operate',
  },
  [Feature.DollarRates]: { name: 'SDDS', eventName: 'sdds_quote_chart_operate' },
  [Feature.CurrencyLending]: { name: '外币拆借', eventName: 'fx_lending_quote_chart_operate' },
  [Feature.ImpliedRates]: {
    name: '外币隐含利率',
    eventName: 'fx_implied_interest_rate_quote_chart_operate',
  },
  [Feature.YuanOptions]: {
    name: '人民币期权曲线',
    eventName: 'rmb_option_curve_quote_chart_operate',
  },
  [Feature.SwapCurves]: { name: '外汇掉期曲线', eventName: 'fx_swap_curve_quote_chart_operate' },
}
