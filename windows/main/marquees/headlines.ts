import dayjs from 'dayjs'
import { shallowRef, watch } from 'vue'
import { isEqual } from '@/app_shell/utils/objects'
import { zuf } from '@/app_shell/zuf'
import { callEvery } from '@/components/common/callEvery'
import { latestOnly } from '@/components/common/load/latestOnly'
import { openHeadline } from '@/components/quotes/detail/news/openNews'
import { beijingNow } from '@/dictionaries/time/dates'

export interface Headline {
  id: string
  title: string
  /** "2026-12-25 10:21" */
  publishDate: string
  /** The headline leads to another site, at `url`. */
  external?: boolean
  url?: string
}

function isHeadline(item: unknown): item is Headline {
  const { title, publishDate } = (item ?? {}) as Partial<Headline>
  return !!title && typeof publishDate === 'string'
}

/** The time of day since yesterday, else month and day. */
export function timeLabel(publishDate: string, now = dayjs(beijingNow())) {
  const recent = [now, now.subtract(1, 'day')].map((day) => day.format('YYYY-MM-DD'))
  return recent.includes(publishDate.slice(0, 10))
    ? publishDate.slice(11, 16)
    : publishDate.slice(5, 10)
}

export function openFromMarquee(headline: Headline) {
  const { title } = headline
  void zuf.api.sa.track({ eventName: 'terminal_main_marquee_info', news_title: title })
  void openHeadline(headline, 'news', title)
}

/** The latest headlines, asked for every `minutes`. The list is replaced only when it has changed. */
export function useHeadlines(minutes: () => number, amount: () => number) {
  const headlines = shallowRef<Headline[]>([])
  const requests = latestOnly()

  async function load() {
    const request = requests.begin()
    // A failure leaves the older ones, until the next try.
    const reply = await zuf.api.fin.news.getMarquee({ pagesize: 10 }).catch(() => undefined)
    if (!requests.end(request) || !Array.isArray(reply?.data)) return
    const latest = (reply.data as unknown[]).filter(isHeadline).slice(0, amount())
    if (!isEqual(latest, headlines.value)) headlines.value = latest
  }

  watch(amount, load, { immediate: true })
  watch(minutes, (pause) => callEvery(pause * 60_000, load), { immediate: true })
  return headlines
}
