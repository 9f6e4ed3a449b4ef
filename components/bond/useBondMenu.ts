import { reactive, toRef } from 'vue'
import type { ChartKind } from '@/components/quotes/charts/hub/types'
import { type MenuSetup, useChartMenu } from '@/components/quotes/charts/menus/useChartMenu'
import type { StockCodeKey } from '@/contract/security'
import { Feature } from '@/dictionaries/features'

export interface BondChartProps {
  stockCodeKey: StockCodeKey
}

/** The menu of a bond's chart. On whichever screen it stands, it is that of the quote page. */
export function useBondMenu(kind: ChartKind, props: Readonly<BondChartProps>, setup: MenuSetup) {
  const stockCodeKey = toRef(() => props.stockCodeKey)
  return useChartMenu(kind, reactive({ stockCodeKey, featureType: Feature.QuotePage }), setup)
}
