export type NewsKind = 'news' | 'notice' | 'report'

export interface NewsParams {
  titleType: NewsKind
  /** In minutes. */
  refreshTime: number
  newsNumber: number
}

export interface NewsListItem {
  id: string
  title?: string
  /** A time for today, else a date. */
  publishDate?: string
  infoSource?: string
  /** News that stands at `url`, on another site. */
  external?: boolean
  url?: string
  /** Who published a notice. */
  sourceName?: string
  /** Who delivers a report. Those from "BR" are kept by their broker. */
  source?: string
  rate?: string[]
  researchId?: string
  orgCode?: string
  researchUrl?: string
}

export const kindNames: Record<NewsKind, string> = { news: '新闻', notice: '公告', report: '研报' }

const tabOf = (titleType: NewsKind, refreshTime: number) => ({
  name: kindNames[titleType],
  component: 'quote-news-list' as const,
  params: { refreshTime, newsNumber: 50, titleType },
})

export const newsTabs = [tabOf('news', 1), tabOf('notice', 5), tabOf('report', 5)]

/** Reports stay of use for years; other things need no year. */
export function dateText({ publishDate }: NewsListItem, kind: NewsKind) {
  const date = publishDate ?? ''
  if (date.includes(':')) return date.slice(0, 5)
  return kind === 'report' ? date : date.slice(5, 10)
}
