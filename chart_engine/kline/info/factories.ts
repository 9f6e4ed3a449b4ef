import { ChartStyleResource as style } from '../../style/resource'
import { type IKLineInfo, InfoTypeId } from './infoLayer'
import { AnnouncementInfo, InvestorInfo, TradeDetail } from './layers'

/** The layers by their `ClassName`. */
const layers = new Map(
  [InvestorInfo, AnnouncementInfo, TradeDetail].map((Layer) => [
    new Layer().ClassName,
    { Create: (): IKLineInfo => new Layer() },
  ]),
)

const ownEntries = ['Investor', 'Pforecast', 'Research', 'BlockTrading', 'TradeDetail'] as const

/** Whatever has no entry of its own looks like an announcement. */
const entryOf = (type: number) =>
  style.KLine.Info[ownEntries.find((name) => InfoTypeId[name] === type) ?? 'Announcement']

const isReport = (type: number) => type >= InfoTypeId.FirstQuarter && type <= InfoTypeId.Annual

export const KLineInfoFactory = {
  Get: (name: string) => layers.get(name),

  GetIconLibrary(index: number) {
    const { Icon } = style.KLine.Info.IconLibrary
    return Icon[index % Icon.length]!
  },

  GetIconFont(type: number) {
    const category = type - InfoTypeId.Category
    if (category >= 0 && category <= 100) return KLineInfoFactory.GetIconLibrary(category)
    return isReport(type) ? style.KLine.Info.Announcement.IconFont2 : entryOf(type).IconFont
  },

  /** Only a style that a host has set has pictures. */
  GetIconUrl(type: number): string | undefined {
    const entry = entryOf(type) as { Icon?: string; IconQuarter?: string }
    return isReport(type) ? entry.IconQuarter : entry.Icon
  },
}

/** The one layer of an intraday chart has no source of data, and so nothing to draw. */
export const MinuteInfoFactory = {
  InfoMap: new Map([['大盘异动', { Create: () => ({ ClassName: 'MarketEventInfo', Data: [] }) }]]),
  Get: (name: string) => MinuteInfoFactory.InfoMap.get(name),
}
