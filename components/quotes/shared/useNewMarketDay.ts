import { type MaybeRefOrGetter, toValue } from 'vue'
import { log } from '@/app_shell/utils/log'
import { useTopic } from '@/components/common/useTopic'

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
