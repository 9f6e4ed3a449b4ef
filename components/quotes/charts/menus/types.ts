import type { RightMenuItem } from '@/components/common/menu/rightMenuConfig'
import type { StockCodeKey } from '@/contract/security'
import type { MenuChoice } from '../../shared/securityMenu'
import type { ChartKind } from '../hub/types'

/** What a menu shows as checked, and changes. */
export interface MenuSettings {
  period: number
  right: number
  gapAmount: number
  drawType: number
  mainIndexType: string
  showsMainIndex: boolean
  windowCount: number
  isFlipped: boolean
  splitType: number
  drawsAverage: boolean
  showsLead: boolean
  /** What is shown of an interbank bond: 1 its yield, 2 its net price. */
  measure: number
  /** The data window keeps out of the cursor's way, instead of being dragged. */
  dataWindowYields: boolean
}

export type MenuCommand =
  'pickOverlay' | 'clearOverlays' | 'resetTicks' | 'showMinutes' | 'addWarning'

/** What the shown data allow. */
export interface MenuOffers {
  candles?: boolean
  limits?: boolean
  average?: boolean
  lead?: boolean
  warnings?: boolean
}

export interface MenuSituation {
  kind: ChartKind
  featureType: number
  security: StockCodeKey
  settings: Partial<MenuSettings>
  offers: MenuOffers
}

/** `operation` is what the usage records call the choice. */
export interface MenuContext extends MenuSituation {
  choose<Name extends keyof MenuSettings>(
    name: Name,
    value: MenuSettings[Name],
    operation: string,
  ): void
  run(command: MenuCommand, operation: string): void
  securityItem(item: MenuChoice['item'], id: string): RightMenuItem | undefined
}
