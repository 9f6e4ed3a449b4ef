/*
 * Answers the export command of a chart's toolbar by saving either the loaded data as a workbook
 * or the drawn chart as a PNG. The handler first makes sure that the chart is drawn and has data,
 * then picks one of the two ways and runs it inside the shared helpers for messages and failures.
 * Both ways build their file name from the same setup, but the data takes its dates from the
 * loaded rows and the picture from the visible range.
 */
import { useRootStore } from '@/app_shell/store/root'
import type { AnyContainer } from '@/chart_engine/facade/builders'
import { showMessageBox } from '@/components/common/dialogs/boxes'
import { sheetBytes } from '@/components/common/export/excelUtils'
import { reportingFailure, saveDownload, tellingOfExport } from '@/components/common/export/saving'
import { keyOf } from '@/dictionaries/identity/securities'
import { barMinutes } from '@/dictionaries/time/periods'
import { dateRangeOf, type DateRange } from '@/dictionaries/time/ranges'
import type { EngineChart } from '../frame/useEngineChart'
import { Period } from '../hub/periods'
import type { ChartKind, ChartProps } from '../hub/types'
import { marketTypeOf } from '../info_board/marketType'
import type { BoardChart } from '../info_board/types'
import { barKinds, historyTickKinds } from '../range/kinds'
import { pictureOfChart, type PictureLine } from './chartPicture'
import { fixedColumns, getExportColumns, type ExportColumn } from './exportColumns'
import type { ExportRow } from './exportRows'
import { formatToolbarExportTable, type TableLayout } from './exportTable'
import { buildToolbarExportFileName, type ExportedChart } from './fileName'

/**
 * What can change while the chart is open is given as functions, so that it is read at the moment
 * of the export.
 */
export interface ExportSetup {
  kind: ChartKind
  period?: () => number
  dayCount?: () => number
  /** All that is loaded, in the chart's order. */
  getToolbarExportData: () => readonly ExportRow[]
  /** Columns in place of what the data window tells of the chart. */
  columns?: () => readonly ExportColumn[]
  /** The lines that are shown, where the chart has several: one that is left alone is named too. */
  lines?: () => readonly PictureLine[]
}

const WORKBOOK = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet'

/**
 * The default for `own` applies only when the screen gives no columns at all. An empty list,
 * whether given or found, leads on to the fixed columns of the kind.
 */
function layoutOf(
  { kind, period }: ExportedChart,
  chart: BoardChart,
  own: readonly ExportColumn[] = getExportColumns(chart),
): TableLayout {
  // Bars and charts of several days need the date beside the clock. History ticks are tested
  // before this, so theirs always stand in two columns.
  const hasDates = barKinds.includes(kind) || period === Period.Days
  return {
    time: historyTickKinds.includes(kind) ? 'apart' : hasDates ? 'together' : 'clock',
    columns: own.length ? own : fixedColumns(kind, period in barMinutes),
    isYield: marketTypeOf(chart) === 'InterBankBond',
  }
}

/** "导出" in a chart's toolbar: its data as a workbook, or its picture. */
export function useChartExport(
  props: Readonly<ChartProps>,
  chart: EngineChart,
  setup: ExportSetup,
) {
  const root = useRootStore()
  const exported = (): ExportedChart => ({
    kind: setup.kind,
    period: setup.period?.() ?? 0,
    dayCount: setup.dayCount?.() ?? 1,
  })

  // A security whose name is missing or empty is called by its key.
  function nameFor(range?: DateRange) {
    const security = props.stockCodeKey
    return buildToolbarExportFileName(exported(), security.prod_name || keyOf(security), range)
  }

  async function saveData(container: AnyContainer) {
    const rows = setup.getToolbarExportData()
    // The rows are in the chart's order, so the first and the last bound the range.
    const name = nameFor(dateRangeOf(rows[0]?.date, rows.at(-1)?.date))
    const table = formatToolbarExportTable(
      rows,
      layoutOf(exported(), container as BoardChart, setup.columns?.()),
    )
    // The generator runs none of its body until it is iterated, so the rows are not yet turned
    // into cells before this call.
    const bytes = await sheetBytes(table)
    await saveDownload(new Blob([bytes], { type: WORKBOOK }), `${name}.xlsx`)
  }

  async function savePicture({ UIElement, ranges, toolbars }: AnyContainer) {
    const name = nameFor(ranges.visibleRange())
    // The pattern must match the whole theme name, in any case of letters; every other theme gets
    // white.
    const background = /^(dark|black|blue)$/i.test(root.theme) ? '#011a36' : '#ffffff'
    const picture = await pictureOfChart(UIElement, background, toolbars.primary, setup.lines?.())
    await saveDownload(picture, `${name}.png`)
  }

  async function handleToolbarExport({ value }: { value: string }) {
    const container = chart.engine?.REDarorContainer
    // Covers a chart without an engine as well, since the container is then undefined.
    if (!container?.IsDrawStart || !container.mainLength)
      return void showMessageBox({ message: '图表暂无数据可导出。' })
    // Any value other than "image" saves the data.
    const save = value === 'image' ? savePicture : saveData
    await reportingFailure(() => tellingOfExport(() => save(container)))
  }
  chart.listen({ ON_KLINE_TOOLBAR_EXPORT: handleToolbarExport })
}
