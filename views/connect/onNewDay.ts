import { useTopic } from '@/components/quotes/charts/frame/useTopic'
import type { ConnectFundParams } from './funds'

/** The channels announce no new day themselves: theirs begins with that of the shares which they trade. */
export const onNewDay = ({ resetMarket }: ConnectFundParams, begin: () => void) =>
  useTopic('quote/marketReset', (markets) => markets.includes(resetMarket) && begin())
