import { toValue, type MaybeRefOrGetter } from 'vue'
import { log } from '@/app_shell/utils/log'
import { useTopic } from '../charts/frame/useTopic'

/** Lets a table load its lists again when its market begins a new day. `name` is the table's in the log. */
export function useNewMarketDay(
  market: MaybeRefOrGetter<string>,
  name: string,
  reload: () => unknown,
) {
  useTopic('quote/marketReset', (markets) => {
    if (!markets.includes(toValue(market))) return
    log(`${markets.join()} 市场初始化，${name}`)
    void reload()
  })
}
