import { type MaybeRefOrGetter, ref, toValue, watch } from 'vue'
import { log } from '@/app_shell/utils/log'
import { useTopic } from '@/components/common/useTopic'
import { useViewActivity } from '@/components/common/viewActivity'

/** Calls back when one of its markets begins a new day. `name` is the panel's in the log. */
export function useNewMarketDay(
  own: MaybeRefOrGetter<string | readonly string[]>,
  name: string,
  begin: () => unknown,
) {
  useTopic('quote/marketReset', (markets) => {
    if (![toValue(own)].flat().some((market) => markets.includes(market))) return
    log(`${markets.join()} 市场初始化，${name}`)
    void begin()
  })
}

/** Begins a new day at once, or when the user returns to a hidden view. */
export function useNewDayInSight(...[own, name, begin]: Parameters<typeof useNewMarketDay>) {
  const view = useViewActivity()
  const isDue = ref(false)
  useNewMarketDay(own, name, () => (isDue.value = true))
  watch([isDue, () => view.isActive], (conditions) => {
    if (!conditions.every(Boolean)) return
    isDue.value = false
    void begin()
  })
}
