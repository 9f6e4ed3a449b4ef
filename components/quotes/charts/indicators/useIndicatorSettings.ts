/*
 * Keeps the stored parameters of a chart's indicators and the state of the dialog that edits them.
 * A double click on a title fills `opened`; the dialog's events then act on the window it names,
 * until `close` empties it. Styles that are read from storage or sent by the dialog pass through
 * `chosenStyles` before the engine gets them, so a colour given by a skin is not pinned as if the
 * user had picked it.
 */
import { shallowRef, watch } from 'vue'
import type { IndicatorArgument, StoredIndicatorParameters } from '@/chart_engine'
import { copyArguments } from '@/chart_engine/container/indicators/settings'
import type { IndicatorLine } from '@/chart_engine/container/windowClicks'
import { Feature } from '@/dictionaries/features'
import type { EngineChart } from '../frame/useEngineChart'
import type { ChartProps } from '../hub/types'
import { readIndexParams, saveIndexParams, tableKeyOf } from './indexParams'
import { chosenStyles } from './skinColors'

/** The indicator whose title was double-clicked, as it was then. */
interface Opened {
  titleIndex: number
  indexType: string
  indexStyleVar: IndicatorLine[]
  indexParamsList: IndicatorArgument[]
}

/** The parameters and line styles of a chart's indicators: those that are stored, and their dialog. */
export function useIndicatorSettings(
  props: Readonly<ChartProps>,
  chart: EngineChart<'历史K线图' | '分钟走势图'>,
  storageKey: 'indexParams' | 'trendIndexParams' | 'fundIndexParams',
) {
  const opened = shallowRef<Opened>()
  const chosen = (entry: StoredIndicatorParameters) => ({
    ...entry,
    stylesArgs: chosenStyles(entry.stylesArgs),
  })
  const stored = () =>
    Object.fromEntries(
      Object.entries(readIndexParams(storageKey)).map(([name, entry]) => [name, chosen(entry)]),
    )
  const close = () => void (opened.value = undefined)

  function open(
    titleIndex: number,
    lines: IndicatorLine[],
    args: IndicatorArgument[],
    indexType: string,
  ) {
    // On charts of other features a double click leaves the dialog as it was.
    if (props.featureType !== Feature.QuotePage) return
    opened.value = {
      titleIndex,
      indexType,
      indexStyleVar: lines,
      indexParamsList: copyArguments(args),
    }
  }
  chart.listen({ ON_DBCLICK_INDEXTITLE: open, ON_DBCLICK_TREND_INDEXTITLE: open })
  // Any switch between shown and hidden closes the dialog.
  watch(() => props.isShown, close)

  // The parameters may have been changed in another view meanwhile.
  chart.follow(
    () => props.isActive,
    (engine, isActive) => {
      const main = engine.REDarorContainer?.WindowIndex[0]?.Name ?? ''
      if (isActive) engine.UpdateIndexParams(tableKeyOf(main), stored())
    },
  )

  // Needs an opened indicator: after `close` there is no index to read and this throws.
  const window = () => opened.value!.titleIndex
  return {
    stored,
    opened,
    /** What the dialog tells. */
    events: {
      changeParamsValue: (list: IndicatorArgument[]) =>
        chart.engine?.UpdateWindowIndexByIndexArgs(window(), list),
      changeIndexStyle: (styles: StoredIndicatorParameters['stylesArgs']) =>
        chart.engine?.UpdateIndexStyleByArgs(window(), chosenStyles(styles)),
      resetIndexParams: (entry: StoredIndicatorParameters) =>
        chart.engine?.ResetIndexParams(window(), chosen(entry)),
      // Storage gets the entry as it came, colours of a skin included, since `stored` blanks them
      // on every reading. It is saved even when there is no engine to update.
      setIndexParams(entry: StoredIndicatorParameters) {
        saveIndexParams(storageKey, opened.value!.indexType, entry)
        chart.engine?.SetIndexParams(window(), chosen(entry))
      },
      close,
    },
  }
}

export type IndicatorSettings = ReturnType<typeof useIndicatorSettings>
