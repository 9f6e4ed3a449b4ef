/*
 * Carries an interval selected in the chart engine to the parent as events, and the parent's dates
 * and dialog state back to the engine as props. The round trip is what keeps both sides in step: a
 * date that the engine reports is emitted, comes back as `startDate` or `endDate`, and then moves
 * the border in the engine. Nothing is stored here, so a parent that ignores the events leaves the
 * borders without new dates.
 */
import type { SelectRectData } from '@/chart_engine'
import { GetfloatPrecision } from '@/chart_engine/format/precision'
import { useTopic } from '@/components/common/useTopic'
import { Feature } from '@/dictionaries/features'
import type { EngineChart } from '../frame/useEngineChart'
import type { ChartEmit, ChartProps, IntervalSelection } from '../hub/types'
import { useToolReport } from '../useToolReport'

export type SelectionEvent =
  'selectData' | 'changeStaticticsModalVisible' | 'changeStartDate' | 'changeEndDate'

/** Keeps a chart's selected interval and the statistics of its screen in step. */
export function useIntervalSelection(
  props: Readonly<ChartProps>,
  chart: EngineChart,
  emit: ChartEmit<SelectionEvent>,
  type: IntervalSelection['type'],
) {
  // `End` is the index of the last selected bar itself, hence the + 1: from 3 to 5 gives three
  // bars.
  function tell({ Data, Start, End, REDarorContainer: shown }: SelectRectData) {
    const px_precision = GetfloatPrecision(shown, shown?.Symbol)
    // Bars leave the chart in lots.
    emit('selectData', {
      type,
      data: Data!.Data.slice(Start, End + 1),
      px_precision,
      sharesPerHand: 1,
    })
  }

  // The engine counts `x` from the edge of its canvas, while the dialog needs it from the edge of
  // the window. With the canvas at 300, an `x` of 40 becomes 340.
  function open({ x, y }: { x: number; y: number }) {
    const { left } = chart.engine!.CanvasElement.getBoundingClientRect()
    const symbol = props.stockCodeKey
    emit('changeStaticticsModalVisible', { visible: true, x: x + left, y, symbol })
  }

  chart.listen({
    ON_SELECT_RECT: (_entry, { SelectData }: { SelectData: SelectRectData }) => tell(SelectData),
    ON_SELECT_RECT_STATICTISC_MENU: open,
    ON_SELECT_RECT_CLOSE: () => emit('changeStaticticsModalVisible', { visible: false }),
    ON_SELECT_RECT_COMMAND: useToolReport(() => props.stockCodeKey),
    CHANGE_INTERVALSTATISTICS_TIME: (which: 'start' | 'end', date: string = '') =>
      which === 'start' ? emit('changeStartDate', date) : emit('changeEndDate', date),
  })

  // The topic reaches every chart that listens, so only the one in use on the quote page may
  // answer.
  const isInUse = () => props.isActive && props.isShown && props.featureType === Feature.QuotePage
  useTopic('kline/statisticsCurrentRenderData', () => {
    if (isInUse()) chart.engine?.StatisticsCurrentRenderData()
  })

  // Each condition is followed by itself, so either one turning false is enough to hide the
  // rectangle: the chart going out of use, or the dialog closing.
  for (const isKept of [isInUse, () => props.modalData?.visible])
    chart.follow(isKept, (engine, stays) => stays || engine.HideSelectRect())
  // A missing date is followed as an empty text. Start and end are followed apart, so a change of
  // one moves one border.
  chart.follow(
    () => props.startDate ?? '',
    (engine, date, before) => engine.ChangeSelectBorderPosition('start', date, before),
  )
  chart.follow(
    () => props.endDate ?? '',
    (engine, date, before) => engine.ChangeSelectBorderPosition('end', date, before),
  )
}
