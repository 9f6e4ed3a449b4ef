/**
 * Reports that copy members of what they are given, under the event name that comes with it. A member
 * marked "?" is left out when it is empty.
 */
export const reports = {
  trackEventBasicOperation: 'operation_mode menu_name menu_id menu_third_cate? menu_open_time?',
  trackDoubleclickSwitchStock: 'switching_mode stock_code',
  trackNewsTitleClick: 'operation_type news_title',
  trackHistoryRightMenuEvent: 'operation_variety operation_type stock_code stock_name',
  trackRightChartShowHide: 'operation_type stock_code',
  trackEventAnalysisShowHide: 'operation_type long_code short_code',
  trackEventDataChange:
    'long_code long_multiplier long_price_type long_addend calculation_model short_code short_multiplier short_price_type short_addend',
  trackEventCommonDataChange: 'timeline_mode exchange_rate_model',
  trackEventChartPeriodChange: 'chart_period operation_type long_code short_code',
  trackEventExport: 'download_type chart_period long_code short_code',
  trackEventTemplateOperation: 'template_name operation_type',
  trackEventRightMenuClose: 'operation_mode',
  trackTerminalMainSetting: 'operation_type',
  trackPlateOperation: 'operation_type tab_name',
  trackMultipleButtonClick: 'operation_period operation_legend dish_hide tab_name',
  trackF1ButtonTypeClick: 'stock_code operation_button_type',
  trackVolatilityAnalysis:
    'stock_code volatility_parameter chart_period annualized_coefficient calculation_index statistical_interval',
  trackVolatilityCommonParameter: 'superposition_index_switch',
  trackAnalyzeExport: 'download_type stock_code chart_period',
  trackVolatilityAnalyzeHide: 'operation_type stock_code',
  trackFrequencyDistribution: 'volatility_parameter stock_code',
  trackRegressionAnalyzeParam:
    'dependent_variable_code dependent_variable_price_type calculation_model independent_variable_code independent_variable_price_type chart_period statistical_interval',
  trackRegressionAnalyzeHide:
    'dependent_variable_code independent_variable_code operation_type? show_or_hide?',
  trackCorrelationAnalyzeHide:
    'matrix_row_single_code matrix_column_single_code figur_ype? operation_type?',
  trackCorrelationAnalyzeOperation:
    'matrix_row_stock_code matrix_column_stock_code template_name? operation_type? download_type? chart_period? statistical_interval?',
  trackPlateTreeOperation: 'operation_type tab_name?',
  tackSeasonalityAnalyzeOperation: 'stock_code download_type? operation_type? click_month?',
  trackCrossRateMatrixOperate: 'stock_code price_type select_operate?',
  trackCrossRateHide: 'stock_code operation_type',
  trackHsgtCapitalChart: 'capital_type',
  trackStockWizard: 'wizard_type stock_name stock_code?',
  trackCreditBondsOperation: 'matrix_cell bond_classification table_name?',
  trackInterestRateSingleclick: 'remaining_term table_name',
  trackCfesLeftHide: 'portfolio_name show_or_hide? operation_type?',
  trackCfesListDbclick: 'portfolio_name stock_code operation_type table_name?',
  trackCfesStockClickMore: 'stock_code operation_type',
  trackRateSwapClickTab: 'second_tab_name first_tab_name',
} as const

/** Reports whose callers build the whole event. */
export const wholeReports = [
  'trackCnyOptionsSelectVariety',
  'trackCnyOptionsChartOperation',
  'trackFxOptionVolatilitySelectVariety',
  'trackFxOptionVolatilityQuoteChartOperate',
  'trackFxSwapCurveSelectVariety',
  'trackFxSwapCurveQuoteChartOperate',
  'trackBondIndexClickTab',
  'trackBondIndexDoubleclick',
  'trackBondIndexQuoteChartOperate',
  'trackFxisSelectVariety',
  'trackFxisCurrencyClick',
  'trackLendChartOperation',
  'trackLendSelectVariety',
  'trackForwardClickTab',
  'trackForwardDoubleClick',
  'trackForwardChartOperation',
  'trackFxImpliedInterestRateSelectVariety',
  'trackOnshorermbSelectVariety',
  'trackBankFxRateClick',
  'trackOptionPricingCalculation',
  'trackBondLendingQuoteChartOperate',
  'trackBondLendingDoubleClick',
  'trackOffshoreRMBSelectVariety',
  'trackCfetsfxSelectVariety',
  'trackYieldCurveSelect',
  'trackYieldCurveChartOperate',
] as const
