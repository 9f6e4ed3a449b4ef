import type { TradeSection } from '@/dictionaries/time/sessions'
import type { MinuteCoordinate } from '../intraday/minuteCoordinate'
import type { ChartKinds } from './builders'
import type { ForwardedName } from './forwarded'
import type { REDaror } from './redaror'

/** A call with data, to which the facade adds the hours of a trading day. */
type Setter<Chart, Name extends 'SetData' | 'SetSimilarKlineData'> =
  Chart extends Record<Name, (data: infer Data, ...more: infer More) => void>
    ? Record<
        Name,
        (
          data: Data,
          sections?: readonly TradeSection[],
          coordinate?: MinuteCoordinate,
          flag?: More[0],
        ) => void
      >
    : unknown

/**
 * The facade of a chart whose kind is known: it has that kind's own calls, and no others. Of several kinds, it has what
 * all of them have.
 */
export type FacadeOf<Kind extends keyof ChartKinds, Chart = ChartKinds[Kind]> = Omit<
  REDaror,
  ForwardedName | 'REDarorContainer' | 'SetData' | 'SetSimilarKlineData'
> &
  Pick<Chart, ForwardedName & keyof Chart> &
  Setter<Chart, 'SetData'> &
  Setter<Chart, 'SetSimilarKlineData'> & { readonly REDarorContainer: Chart | null }
