import { useTemplateRef } from 'vue'
import type { InfoBoard } from '@/chart_engine'
import { keyOf } from '@/dictionaries/identity/securities'
import type { ChartKind, ChartProps } from '../hub/types'
import { buildChartOption } from './chartOption'
import { useEngineChart } from './useEngineChart'

export interface SplitChartProps extends ChartProps {
  /** The price axis: 0 around the reference, 2 as high as the prices. */
  splitType: number
  KLineInfoBoard: InfoBoard
}

type SplitKind = 'FUNDTREND' | Extract<ChartKind, `${string}FOREIGN${string}`>

/** A chart of lines in the element "area", whose price axis is split as the user has chosen. */
export function useSplitChart<Kind extends SplitKind>(
  kind: Kind,
  props: Readonly<SplitChartProps>,
) {
  const chart = useEngineChart(useTemplateRef('area'), {
    option: () =>
      buildChartOption({
        trendOrKline: kind,
        symbol: keyOf(props.stockCodeKey),
        featureType: props.featureType,
        splitType: props.splitType,
        KLineInfoBoard: props.KLineInfoBoard,
      }),
  })
  chart.follow(
    () => props.splitType,
    (engine, type) => engine.SetSplitType(type),
  )
  return chart
}
