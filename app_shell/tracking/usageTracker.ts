/*
 * Builds usage events from loose reports and passes them to the platform's tracker through `send`.
 * Where the screen names the event, a table in `./reports` decides whether the report goes out
 * whole or cut down to listed members. The handwritten trackers are spread in last, so they win
 * over table entries of the same name, and some prepare a report and then call that entry in
 * `picked`. Tables of quotes come in through `handleBuryPoint`. The timer `quiet` is the state
 * kept between calls.
 */
import type { MenuNode } from '@/contract/account'
import { reportOfKey } from '../keys/commands'
import { useQuotesStore } from '../store/quotes'
import { zuf } from '../zuf'
import { trackChartPlate } from './features'
import { reports, wholeReports } from './reports'

/** What a user did, with whatever the screen knows of it. */
type Report = Record<string, unknown>
/** A report whose event the screen names. */
type NamedReport = Report & { eventName: string }
/**
 * Undefined when nothing has been sent by the time of return.
 */
type Track<Given = Report> = (report: Given) => Promise<void> | undefined

/**
 * Properties are spread last, so an eventName among them replaces the argument; whole reports
 * carry the same one twice.
 */
const send = (eventName: string, properties: Report = {}) =>
  zuf.api.sa.track({ eventName, ...properties })

/** Copies members by their names; one marked "?" only when it says something. */
function pick(report: Report, members: string): Report {
  const picked: Report = {}
  for (const member of members.split(' ')) {
    const name = member.replace('?', '')
    // A plain member is copied even when undefined. 'operation_type stock_code?' with an empty
    // stock_code gives operation_type alone.
    if (name === member || report[name]) picked[name] = report[name]
  }
  return picked
}

const trimmed = (name: unknown) => (typeof name === 'string' ? name.trim() : name)

/** Screens with two levels of tabs name both, the others their one tab and their page. */
function tabsOf({ first_tab_name, second_tab_name, page_name }: Report, tab: Report, more: Report) {
  // With both levels present, `tab` and the page name are dropped, while `more` stays in either
  // case.
  if (first_tab_name && second_tab_name) return { first_tab_name, second_tab_name, ...more }
  return { ...tab, ...more, ...(page_name ? { page_name } : {}) }
}

const tableEvent = ({ prefixName, eventName }: Report) => `${prefixName}_${eventName}`
/**
 * Prefix 'a' and event 'menu' give 'a_menu'; without a prefix the event's name stands alone.
 */
const rankingEvent = (report: Report) =>
  report.prefixName ? tableEvent(report) : String(report.eventName)

/**
 * Must equal the name in `trackChartPlate` to the letter, since the feature is recognised by it.
 */
const MULTIPLE_SECURITIES = '多股同列'

/** The list that the view of several securities shows. */
function listName(feature?: { name: string }): Report {
  // Read at each call, so the event names the list that the store holds at that moment.
  const name = useQuotesStore().multipleSharesData.marketData?.name
  return feature?.name === MULTIPLE_SECURITIES && name ? { tab_name: name } : {}
}

function varietyOf({ trendOrKline, currentType }: Report) {
  // Whatever is not 'TREND' counts as K线, a missing value too.
  if (trendOrKline !== 'TREND') return 'K线'
  return currentType === -3 ? 'Tick' : '分时'
}

/**
 * The position is the calculateType: 0 gives 单品种, 2 gives 品种比值.
 */
const calculationModels = ['单品种', '品种价差', '品种比值']

const picked = Object.fromEntries(
  Object.entries(reports).map(([name, members]) => [
    name,
    (report: NamedReport) => send(report.eventName, pick(report, members)),
  ]),
) as Record<keyof typeof reports, Track<NamedReport>>

const whole = Object.fromEntries(
  wholeReports.map((name) => [name, (report: NamedReport) => send(report.eventName, report)]),
) as Record<(typeof wholeReports)[number], Track<NamedReport>>

/**
 * Milliseconds, counted from the first call of a burst; later calls do not extend it.
 */
const QUIET_TIME = 300
let quiet: ReturnType<typeof setTimeout> | undefined

/** Turns what a user does into usage events, each with its fixed names. */
export const usageTracker = {
  ...whole,
  ...picked,

  trackEventNameDoubleclick: (report: Report) => {
    const { tabName: tab_name, stock_code } = report
    return send(tableEvent(report), tabsOf(report, { tab_name }, { stock_code }))
  },
  trackEventNameMenu: (report: Report) => {
    const { tabName: tab_name, stock_code, menu: menu_name } = report
    return send(tableEvent(report), tabsOf(report, { tab_name }, { stock_code, menu_name }))
  },
  trackFormSort: (report: Report) => {
    const { sort_mode, sort_field, tab_name } = report
    const sort = { sort_mode, sort_field }
    // `tabsOf` keeps `more` in both cases, so tab_name has to be left out here when two levels are
    // named.
    const tabs = report.first_tab_name && report.second_tab_name ? sort : { ...sort, tab_name }
    return send(tableEvent(report), tabsOf(report, {}, tabs))
  },
  trackFormStockMove: (report: Report) =>
    send(tableEvent(report), pick(report, 'operation_type stock_code tab_name')),

  trackEventRankingDoubleclick: (report: Report) =>
    send(rankingEvent(report), pick(report, 'market_selection_box tab_name stock_code')),
  trackEventRankingMenu: (report: Report) =>
    send(rankingEvent(report), pick(report, 'market_selection_box tab_name stock_code menu_name')),

  trackRightMenuEvent: (report: Report) => {
    // A missing or unknown featureType finds no feature, and nothing is sent.
    const feature = trackChartPlate[Number(report.featureType)]
    if (!feature?.eventName) return undefined
    return send(feature.eventName, {
      operation_variety: varietyOf(report),
      ...pick(report, 'operation_type stock_code'),
      stock_name: trimmed(report.stock_name),
      ...listName(feature),
    })
  },
  trackEventOperateDetail: (report: NamedReport) => {
    const feature = trackChartPlate[Number(report.featureType)]
    const isMultiple = feature?.name === MULTIPLE_SECURITIES
    // In the view of several securities one fixed event replaces the screen's own.
    return send(isMultiple ? 'single_security_operation' : report.eventName, {
      ...pick(report, 'operation_variety operation_type stock_code stock_name'),
      ...listName(feature),
    })
  },
  // Calls the entry in `picked`, since the one of this name in `usageTracker` is this method and
  // would call itself.
  trackEventBasicOperation: (report: NamedReport) =>
    picked.trackEventBasicOperation({ ...report, operation_mode: report.operation_type }),
  trackNewsTitleClick: ({ operation_type = '', ...report }: NamedReport) =>
    picked.trackNewsTitleClick({ operation_type, ...report }),
  trackHistoryRightMenuEvent: (report: NamedReport) =>
    picked.trackHistoryRightMenuEvent({ ...report, stock_name: trimmed(report.stock_name) }),

  trackEventNameDoubleclickSwitchCode: (report: Report) =>
    send('stockoverview_switch_code', pick(report, 'switching_mode stock_code')),
  // One security gives 'A', two give 'A,B'. timeRange must be a list, as it is joined without a
  // check.
  trackSeasonalityAnalyzeParam: (report: Report) =>
    send('seasonality_analyze_param', {
      stock_code: [report.stockCode1, report.stockCode2].filter(Boolean).join(),
      calculation_model: calculationModels[Number(report.calculateType)],
      timeline_mode: report.dateType === 1 ? '日历年' : '最近12个月',
      statistical_interval: (report.timeRange as unknown[]).join(),
    }),
  trackHotkey: ({ hotkey_type, stock_code = '' }: Report) => {
    const report = reportOfKey(String(hotkey_type), stock_code)
    return report && send('hotkey', report)
  },
  trackRateSwapQuoteChartOperate: (report: Report) =>
    send(
      'Interest_rate_swap_quote_chart_operate',
      pick(
        report,
        'operation_type first_tab_name second_tab_name operation_variety stock_code? stock_name?',
      ),
    ),
  trackFxImpliedInterestRateQuoteChartOperate: (report: Report) =>
    send(
      'fx_implied_interest_rate_quote_chart_operate',
      pick(report, 'operation_type operation_variety stock_code? stock_name?'),
    ),
  trackEventExchagngeInfo: () => send('arbitrage_analyze_long_short', { short_long: '多空互换' }),
  trackCollectMenu: (menu: MenuNode & { isCollected?: boolean }) =>
    send('terminal_main_menu_collect', {
      operation_mode: '左侧导航菜单',
      collect_type: menu.isCollected ? '收藏' : '取消收藏',
      menu_name: menu.menuCnCaption,
      menu_id: menu.functionId ?? 'none',
    }),
  trackMainButtonClick: (button_type: string) => send('terminal_main_button', { button_type }),

  /** Reports only the first of a burst, when the burst is over. */
  trackCorrelationAnalyzeHide: (report: NamedReport) => {
    // Calls at 0, 100 and 250 ms give one event at 300 ms with the first report; one at 310 ms
    // starts anew.
    quiet ??= setTimeout(() => {
      // Cleared first, or `??=` would not start another timer.
      quiet = undefined
      void picked.trackCorrelationAnalyzeHide(report)
    }, QUIET_TIME)
    return undefined
  },
}

/**
 * A double click sends two events, the table's own and the switch of security.
 */
const tableEvents: Partial<Record<string, Track[]>> = {
  menu: [usageTracker.trackEventNameMenu],
  doubleclick: [
    usageTracker.trackEventNameDoubleclick,
    usageTracker.trackEventNameDoubleclickSwitchCode,
  ],
  move: [usageTracker.trackFormStockMove],
  sort: [usageTracker.trackFormSort],
}

/** Reports what happened in a table of quotes. */
export function handleBuryPoint(event: Report) {
  // Other event names find no trackers and are passed over.
  for (const track of tableEvents[String(event.eventName)] ?? []) void track(event)
}
