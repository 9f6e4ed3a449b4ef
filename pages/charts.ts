/**
 * The chart engine on a page of its own: no server, no component framework. Years of K-lines and a
 * day's minute chart from sample data, with live ticks. The address may set any control, and the
 * sizes: ?skin=blue&period=1&live=0&kline=1200x600&minute=0x0. With `site`, the address of the
 * local back end, one of its shares stands above them.
 */
import '@/components/common/styles/index.css'
import { REDaror, REDAROR_EVENT_ID } from '@/chart_engine'
import { KLineDrawType } from '@/chart_engine/constants/states'
import { BuildMinuteCoordinate } from '@/chart_engine/intraday/minuteCoordinate'
import { dailyPacket, olderPacket, tradeOn } from '@/chart_engine/samples/dailyBars'
import { minuteDay } from '@/chart_engine/samples/minuteDays'
import { randomNumbers } from '@/chart_engine/samples/random'
import { shareSections } from '@/dictionaries/time/sessions'
import { showShare } from './charts/share'

const query = new URLSearchParams(location.search)
const root = document.documentElement
/**
 * One generator serves both the trades and the chance that a minute passes.
 */
const random = randomNumbers(11)

/**
 * The keys of options are the values that apply receives, always as strings; their texts are what
 * the select shows.
 */
interface Control {
  label: string
  options: Record<string, string>
  apply(value: string): void
}

/**
 * The address goes before the standard: kline=1200x600 gives a width of 1200 and a height of 600.
 */
const sizeOf = (name: string, standard: string) => {
  const [width, height] = (query.get(name) ?? standard).split('x').map(Number)
  return { width: width!, height: height! }
}

/**
 * The id names both the element, which must exist in the page, and the parameter with its size.
 * The chart asks for its colours by the name of a CSS property, read from the root element; trim
 * removes the blanks that such a value may keep from the style sheet.
 */
function openChart(id: string, standard: string): REDaror {
  const host = document.getElementById(id)!
  const { width, height } = sizeOf(id, standard)
  host.style.width = `${width}px`
  host.style.height = `${height}px`
  return REDaror.Init(host, (name) => getComputedStyle(root).getPropertyValue(name).trim())
}

// The skin's classes have to be on the root before a chart opens, because the charts look their
// colours up there.
root.className = 'theme-white white-red'
const minute = openChart('minute', '1200x360')
const kline = openChart('kline', '1200x560')

minute.SetOption({
  Type: '分钟走势图',
  Symbol: '600000.XSHG',
  Border: { Left: 60, Right: 60, Top: 30, Bottom: 25 },
  Windows: [{ Index: 'MACD' }],
  MinuteLine: { IsDrawAreaPrice: true },
})
// The order of the windows matters to the controls below: the main indicator changes window 0,
// here MA6, and the sub indicator window 3, here KDJ.
kline.SetOption({
  Type: '历史K线图',
  Symbol: '600000.XSHG',
  Windows: [{ Index: 'MA6' }, { Index: 'VOL' }, { Index: 'MACD' }, { Index: 'KDJ' }],
  Border: { Left: 0, Right: 60, Top: 0, Bottom: 25 },
  DragDownload: { Day: { Enable: true }, Minute: { Enable: true } },
  KLineTitle: { IsShow: false },
})

const site = query.get('site')
const share = site ? openChart('share', '1200x480') : undefined
// Nothing waits for the share, so the charts with sample data appear even while the back end is
// slow.
if (site && share) {
  const caption = document.getElementById('crossings')!
  caption.hidden = false
  void showShare(share, site, caption)
}

// Data

let history = dailyPacket(3000)

/** Trading days to look at, with the minutes that have passed. */
const night = [
  { open_time: 2100, close_time: 230 },
  { open_time: 900, close_time: 1130 },
  { open_time: 1330, close_time: 1500 },
]
const gold = {
  symbol: 'AU2412.XSGE',
  name: '沪金2412',
  symbolTypeCode: 'CF',
  stockCodeKey: undefined,
}
/**
 * The number in passed is live state: the ticks raise it in place, so a day that is chosen again
 * goes on from the minute it had reached.
 */
const days = {
  running: { sections: shareSections, day: minuteDay({ sections: shareSections }), passed: 150 },
  half: {
    sections: shareSections.slice(0, 1),
    day: minuteDay({ sections: shareSections.slice(0, 1), seed: 8 }),
    passed: 121,
  },
  limit: {
    sections: shareSections,
    day: minuteDay({ sections: shareSections, limitUp: true }),
    passed: 241,
  },
  night: {
    sections: night,
    day: minuteDay({ sections: night, yclose: 550, seed: 4 }, gold),
    passed: 400,
  },
}
let shownDay: (typeof days)[keyof typeof days] = days.running
/**
 * Cuts a copy down to the minutes passed, leaving the full day whole for the ticks to reveal more
 * of it.
 */
const passedDay = () => ({
  ...shownDay.day,
  minute: shownDay.day.minute!.slice(0, shownDay.passed),
})
/**
 * Changes shownDay first, since passedDay and the ticks read it. The coordinate is built from the
 * same sections as the data, so that the time axis fits a half day or a night session too.
 */
function showDay(name: string) {
  shownDay = days[name as keyof typeof days]
  minute.SetData([passedDay()], shownDay.sections, BuildMinuteCoordinate(shownDay.sections))
}

const showHistory = () => kline.SetData(history)
kline.AddEventCallback({
  event: REDAROR_EVENT_ID.DOWNLOAD_NEWDATA,
  // The older rows go before the known ones, so history stays in order of time with the newest row
  // last, which the ticks rely on. The chart itself gets only the older rows, 200 ms later.
  callback: () => {
    const older = olderPacket(history, 1000)
    history = { ...history, data: [...older.data!, ...history.data!] }
    setTimeout(() => kline.AppendData(older), 200)
  },
})
showHistory()
showDay('running')

let ticks: ReturnType<typeof setInterval> | undefined
/**
 * Trades on the newest day without adding a row. At one tick every 50 ms and a chance of about 5%,
 * the minute chart moves on roughly once a second, until the day has no minutes left.
 */
function tick() {
  // Taken afresh at every tick, because a download puts a new array into history. Writing into it
  // keeps the latest price for the next showHistory.
  const rows = history.data!
  rows[rows.length - 1] = tradeOn(rows.at(-1)!, random)
  kline.UpdateLastData({ ...history, data: rows.slice(-1) }, true)
  if (random() > 0.95 && shownDay.passed < shownDay.day.minute!.length) {
    shownDay.passed++
    minute.UpdateLastData([passedDay()])
  }
}

// Controls

const controls: Record<string, Control> = {
  skin: {
    label: '皮肤',
    options: { white: '白色', blue: '蓝色' },
    // Blue becomes the classes theme-blue and blue-red. They must change before the charts are
    // told to restyle, or these would read the old colours again.
    apply(skin) {
      root.className = `theme-${skin} ${skin}-red`
      for (const chart of [minute, kline, ...(share ? [share] : [])]) {
        chart.UpdateStyleAndDraw()
        chart.ReloadResource({ Draw: true })
      }
    },
  },
  day: {
    label: '分时',
    options: { running: '盘中', half: '半日', limit: '涨停', night: '夜盘' },
    apply: showDay,
  },
  period: {
    label: '周期',
    options: { 0: '日', 1: '周', 2: '月', 3: '年' },
    // The rows in history remain daily ones whatever period is chosen, and the chart is given them
    // anew after the change.
    apply(period) {
      kline.ChangePeriod(Number(period))
      showHistory()
    },
  },
  right: {
    label: '复权',
    options: { 0: '不复权', 1: '前复权', 2: '后复权' },
    apply: (right) => kline.ChangeRight(Number(right)),
  },
  type: {
    label: '主图',
    options: {
      [KLineDrawType.Candle]: 'K线',
      [KLineDrawType.OHLC]: '美国线',
      [KLineDrawType.CloseLine]: '收盘线',
      [KLineDrawType.Tower]: '宝塔线',
    },
    apply: (type) => kline.ChangeKLineDrawType(Number(type)),
  },
  main: {
    label: '主图指标',
    options: { MA6: 'MA', BOLL: 'BOLL', SAR: 'SAR', ENE: 'ENE' },
    apply: (name) => kline.ChangeIndex(0, name),
  },
  sub: {
    label: '副图指标',
    options: Object.fromEntries(
      ['KDJ', 'RSI', 'WR', 'BIAS', 'DMA', 'TRIX'].map((name) => [name, name]),
    ),
    apply: (name) => kline.ChangeIndex(3, name),
  },
  zoom: {
    label: '缩放',
    options: Object.fromEntries(Array.from({ length: 20 }, (_, i) => [i, `${i}`])),
    apply: (level) => kline.SetZoomIndex(Number(level)),
  },
  live: {
    label: '实时',
    options: { 1: '开', 0: '关' },
    // The old timer is stopped first, so choosing live twice cannot leave two of them running;
    // clearing an undefined timer does nothing.
    apply(isLive) {
      clearInterval(ticks)
      if (isLive === '1') ticks = setInterval(tick, 50)
    },
  },
}

/**
 * Starting values for the selects whose first option is not the one to show. They are only
 * displayed, not applied.
 */
const standard: Record<string, string> = { zoom: '12', type: `${KLineDrawType.Candle}` }
for (const [name, { label, options, apply }] of Object.entries(controls)) {
  const select = document.createElement('select')
  for (const [value, text] of Object.entries(options)) select.add(new Option(text, value))
  // The address wins, then the standard, then whatever option the select has chosen by itself.
  select.value = query.get(name) ?? standard[name] ?? select.value
  select.addEventListener('change', () => apply(select.value))
  const row = document.createElement('label')
  row.append(`${label} `, select)
  document.getElementById('controls')!.append(row)
  // A control that the address does not name leaves the chart as its options set it up. Live is
  // applied in any case, since nothing else starts the ticks.
  if (query.has(name) || name === 'live') apply(select.value)
}

kline.Focus()
// The chart has the keys at once, but what stands above it comes first.
scrollTo(0, 0)
// Puts the charts within reach of the browser's console; share is undefined unless the address
// names a site.
Object.assign(window, { kline, minute, share })
