import '@/components/common/styles/index.css'
import { REDaror } from '@/chart_engine'
import { dailyPacket } from '@/chart_engine/samples/dailyBars'

const query = new URLSearchParams(location.search)
const skin = query.get('skin') ?? 'white'
document.documentElement.className = `theme-${skin} ${skin}-red`

const variables = getComputedStyle(document.documentElement)
const color = (name: string) => variables.getPropertyValue(name).trim()

const host = document.getElementById('kline')!
host.style.width = '1200px'
host.style.height = '600px'
const chart = REDaror.Init(host, color)
chart.SetOption({
  Type: '历史K线图',
  Symbol: '600000.XSHG',
  Windows: [{ Index: 'MA6' }, { Index: 'VOL' }, { Index: 'MACD' }, { Index: 'KDJ' }],
  Border: { Left: 0, Right: 60, Top: 0, Bottom: 25 },
  Frame: [{ IsShowLeftText: false }],
  KLine: { ZoomIndex: 12 },
  IsApiPeriod: true,
  KLineTitle: { IsShow: false },
})
chart.SetData(dailyPacket(3000))
Object.assign(window, { chart })
