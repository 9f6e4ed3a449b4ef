import { reactive, toRef } from 'vue'
import type { ChartKind } from '@/components/quotes/charts/hub/types'
import { type MenuSetup, useChartMenu } from '@/components/quotes/charts/menus/useChartMenu'
import type { StockCodeKey } from '@/contract/security'

/** What a chart needs of the alerts of its bond. */
export interface BondAlerts {
  /** The bond's market takes alerts. */
  isInWarningVariety: boolean
  handleClick(request: { add: true; stockCodeKey: StockCodeKey }): void
}

export interface BondChartProps {
  stockCodeKey: StockCodeKey
  /** With it the menu offers "添加预警". */
  warningEvent?: BondAlerts
}

/** The menu of a bond's chart. On whichever screen it stands, it is that of the quote page. */
export function useBondMenu(kind: ChartKind, props: Readonly<BondChartProps>, setup: MenuSetup) {
  const stockCodeKey = toRef(() => props.stockCodeKey)
  return useChartMenu(kind, reactive({ stockCodeKey, featureType: 1 }), {
    ...setup,
    offers: () => ({ warnings: props.warningEvent?.isInWarningVariety }),
    commands: {
      addWarning: () =>
        props.warningEvent?.handleClick({ add: true, stockCodeKey: props.stockCodeKey }),
    },
  })
}
