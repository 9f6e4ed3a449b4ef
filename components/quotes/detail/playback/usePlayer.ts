import { computed, onScopeDispose, ref, watch } from 'vue'
import { zuf } from '@/app_shell/zuf'
import type { PlaybackSnapshot } from '@/contract/topics'
import { secondOf } from '../tape/ticks'
import { zeroSnapshot } from './recordedDay'

/** Quotes were recorded so many ms apart. */
const BEAT = 3_000

interface PlayerInputs {
  /** None while a day is loading, or has none. */
  quotes: () => readonly PlaybackSnapshot[] | undefined
  /** YYYYMMDD */
  date: () => string
  /** How many times as fast as the day was. */
  rate: () => number
  /** The user points at the chart: the panels show that moment, not the newest one. */
  isPointing: () => boolean
}

/** Plays a recorded day to the chart and the panels of its page. */
export function usePlayer({ quotes, date, rate, isPointing }: PlayerInputs) {
  const day = computed(() => quotes() ?? [])
  const position = ref(0)
  const isPlaying = ref(false)

  const { channel } = zuf
  const one = (data: PlaybackSnapshot) => ({ type: 'snapshot' as const, data, market_date: date() })
  const rebuild = (data: PlaybackSnapshot[]) =>
    channel.publish('playBackEvent', { type: 'data', data, market_date: date() })

  function showAt(index: number) {
    const [before, own] = [day.value[index - 1], day.value[index]]
    if (before) channel.publish('playBackPrevHistorySnapshot', one(before))
    if (own) channel.publish('playBackHistorySnapshot', one({ ...own, index }))
  }

  function advanceTo(index: number) {
    position.value = index
    channel.publish('playBackEvent', one(day.value[index] ?? zeroSnapshot(date())))
  }

  watch(day, ({ length }) => {
    rebuild([])
    advanceTo(0)
    if (length) showAt(0)
    else channel.publish('playBackHistorySnapshot', one(zeroSnapshot(date())))
    isPlaying.value = length > 0
  })

  function step() {
    isPlaying.value = position.value + 1 < day.value.length
    if (!isPlaying.value) return
    advanceTo(position.value + 1)
    if (!isPointing()) showAt(position.value)
  }

  let timer: ReturnType<typeof setInterval> | undefined
  watch([isPlaying, rate], () => {
    clearInterval(timer)
    if (isPlaying.value) timer = setInterval(step, BEAT / rate())
  })
  onScopeDispose(() => clearInterval(timer))

  watch(isPointing, (points) => points || showAt(position.value))

  /** The first quote of each second. */
  const firstOfSecond = computed(
    () =>
      new Map(day.value.map((quote, i) => [secondOf(quote.data_timestamp), i] as const).reverse()),
  )

  return {
    isPlaying,
    isReady: computed(() => day.value.length > 0),
    /** HHMMSS */
    time: computed(
      () => day.value[position.value] && secondOf(day.value[position.value]!.data_timestamp),
    ),
    /** Per cent. */
    progress: computed(() =>
      day.value.length ? Math.floor(((position.value + 1) * 100) / day.value.length) : 0,
    ),
    seek(percent: number) {
      const { length } = day.value
      if (!length) return
      position.value = Math.min(Math.floor((percent * length) / 100), length - 1)
      rebuild(day.value.slice(0, position.value + 1))
      showAt(position.value)
    },
    /** The chart's cursor stands at a time (HHMMSS). Of a day that runs on, the chart tells a frame too late. */
    pointAt(time: number) {
      const index = firstOfSecond.value.get(time)
      if (index === undefined || index > position.value) return
      if (isPointing() || !isPlaying.value) showAt(index)
    },
  }
}
