import dayjs from 'dayjs'
import { shallowRef, watch } from 'vue'
import { useRootStore } from '@/app_shell/store/root'
import { isEqual } from '@/app_shell/utils/objects'
import { zuf } from '@/app_shell/zuf'
import { showMessageBox } from '@/components/common/dialogs/boxes'
import { latestOnly } from '@/components/common/load/latestOnly'

export interface Headline {
  id: string
  title: string
  /** "2026-12-25 10:21" */
  publishDate: string
  /** It stands on another site, at `url`. */
  external?: boolean
  url?: string
}

function isHeadline(item: unknown): item is Headline {
  const { title, publishDate } = (item ?? {}) as Partial<Headline>
  return !!title && typeof publishDate === 'string'
}

/** The time of day since yesterday, else month and day. */
export function timeLabel(publishDate: string, now = dayjs()) {
  const recent = [now, now.subtract(1, 'day')].map((day) => day.format('YYYY-MM-DD'))
  return recent.includes(publishDate.slice(0, 10))
    ? publishDate.slice(11, 16)
    : publishDate.slice(5, 10)
}

function addressOf({ id, external, url = '' }: Headline, themeType: string) {
  if (external) return /^https?:\/\//i.test(url) ? url : undefined
  const { newsLink } = useRootStore().webServerObject
  return `${newsLink}/newsentity?id=${encodeURIComponent(id)}&themeType=${themeType}`
}

export function openHeadline(headline: Headline) {
  const { title, external } = headline
  void zuf.api.sa.track({ eventName: 'terminal_main_marquee_info', news_title: title })
  const skin = useRootStore().theme === 'white' ? 'White' : 'Black'
  const url = addressOf(headline, skin)
  if (!url) return void showMessageBox({ message: '该资讯的链接无法打开。' })
  // The window takes the colours of the page in it. Those of others know no skin.
  const themeColor = external ? 'White' : skin
  void zuf.api.platform.openPage({ url, title, needSetColor: false, isOpen: true, themeColor })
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
  watch(
    minutes,
    (pause, _, onCleanup) => {
      const timer = setInterval(load, pause * 60_000)
      onCleanup(() => clearInterval(timer))
    },
    { immediate: true },
  )
  return headlines
}
