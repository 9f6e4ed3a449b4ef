/*
 * Fills a K-line chart with one share from a back end and keeps a caption about its close and its
 * middle cost. The chart is given a request function for its own queries, and the rows it starts
 * with are fetched through the same function. Whenever a frame is finished, closes and costs are
 * read back from the chart and turned into the caption's text.
 */
import {
  ArrayFormulaFunctions,
  type HttpRequest,
  type KLineDataPacket,
  type REDaror,
  REDAROR_EVENT_ID,
} from '@/chart_engine'

const SYMBOL = '600000.XSHG'
const RECENT_DAYS = 250

const costLines = '成本85:COST(85);成本50:COST(50);成本15:COST(15);'
const profitShares = '获利盘:WINNER(CLOSE)*100;五日获利盘:LWINNER(5,CLOSE)*100;'

/** How often the close has lately risen through the middle cost, and how far from it it lies. */
function crossings(closes: (number | null)[], costs: (number | null)[]) {
  const { ABS, COUNT, CROSS } = ArrayFormulaFunctions
  const count = COUNT(CROSS(closes, costs), RECENT_DAYS).at(-1)
  // The distance is a ratio: a close of 10.5 over a cost of 10 gives 0.05, shown as 5.00%. A day
  // without a close or cost is not divided.
  const distance = ABS(closes.map((close, i) => close && costs[i] && close / costs[i] - 1)).at(-1)
  if (count === undefined || !distance) return ''
  return `近${RECENT_DAYS}日收盘价上穿成本50共${count}次，现相距${(distance * 100).toFixed(2)}%`
}

/** A share of the local back end, with what only a host's requests can bring: its chips and its events. */
export async function showShare(chart: REDaror, site: string, caption: HTMLElement) {
  // Paths such as /API/KLine2 are resolved against the site. fetch does not reject on an error
  // status, so this throws for it.
  async function HttpRequest({ Url, Type, Data }: HttpRequest) {
    const reply = await fetch(new URL(Url, site), {
      method: Type,
      body: Data && JSON.stringify(Data),
    })
    if (!reply.ok) throw new Error(String(reply.status))
    return reply.json() as Promise<unknown>
  }

  // Reads the second line of the first window, which is 成本50 only as long as costLines keeps its
  // order. Costs of zero become null, and the list is brought to the length of the closes.
  function describe() {
    const { SourceData, WindowIndex } = chart.REDarorContainer!
    const closes = SourceData?.Data.map(({ Close }) => Close ?? null) ?? []
    const costs = WindowIndex[0]?.OutVar[1]?.values
    if (costs)
      caption.textContent = crossings(
        closes,
        closes.map((_, i) => costs[i] || null),
      )
  }

  chart.SetOption({
    Type: '历史K线图',
    Symbol: SYMBOL,
    Windows: [
      { Name: '筹码成本', Script: costLines },
      { Name: '获利比例', Script: profitShares },
    ],
    Border: { Left: 0, Right: 60, Top: 0, Bottom: 25 },
    KLine: { Info: ['InvestorInfo', 'AnnouncementInfo', 'TradeDetail'] },
    HttpRequest,
  })
  // Registered before the data is set, so that the first frame already writes the caption.
  chart.AddEventCallback({ event: REDAROR_EVENT_ID.ON_KLINE_FRAME_FINISH, callback: describe })
  const Data = { symbol: SYMBOL, count: 1000 }
  chart.SetData((await HttpRequest({ Url: '/API/KLine2', Type: 'POST', Data })) as KLineDataPacket)
}
