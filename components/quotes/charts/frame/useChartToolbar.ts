import { useChartExport, type ExportSetup } from '../export/useChartExport'
import type { ChartProps } from '../hub/types'
import { useHubToolbar } from '../range/hubToolbar'
import type { EngineChart } from './useEngineChart'

/** What "延迟" takes of the corner, in px. */
const DELAY_ROOM = 52

interface ToolbarSetup extends ExportSetup {
  isShowDelayButton?: () => boolean
}

/** The toolbar of a chart in the hub, with its export. The chart that is shown puts it where the hub says. */
export function useChartToolbar(
  props: Readonly<ChartProps>,
  chart: EngineChart,
  setup: ToolbarSetup,
) {
  const hub = useHubToolbar()
  useChartExport(props, chart, setup)
  chart.keep(
    () => ({
      host: props.isShown ? hub.host() : null,
      reserve: setup.isShowDelayButton?.() ? DELAY_ROOM : 0,
      // A list that is open closes with its view.
      isActive: props.isActive,
    }),
    (engine, { host, reserve }) => engine.REDarorContainer?.toolbars.setHost(host, reserve),
  )
}
