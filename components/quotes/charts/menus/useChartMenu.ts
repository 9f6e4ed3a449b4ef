import { watch } from 'vue'
import { rightMenusInit, rightMenusUpdate } from '@/app_shell/choices/menuStates'
import { type Answers, answerTo } from '@/app_shell/keys/commands'
import { useChartStore } from '@/app_shell/store/chart'
import { usageTracker } from '@/app_shell/tracking/usageTracker'
import type { InfoBoard } from '@/chart_engine'
import { closeRightMenus, openRightMenus } from '@/components/common/directives/rightMenus'
import type { RightMenuConfig } from '@/components/common/menu/rightMenuConfig'
import { keyOf } from '@/dictionaries/identity/securities'
import { securityMenuItem } from '../../shared/securityMenu'
import { useWarningEvent } from '../../shared/useWarningEvent'
import type { ChartKind, ChartProps } from '../hub/types'
import { KLineInfoBoard } from '../info_board/board'
import { chartMenuOf, menuNameOf } from './chartMenus'
import { storedNameOf } from './storedSettings'
import type { MenuCommand, MenuOffers, MenuSettings } from './types'

type Changes = { [Name in keyof MenuSettings]?: (value: MenuSettings[Name]) => void }

export interface MenuSetup {
  settings?: () => Partial<MenuSettings>
  offers?: () => MenuOffers
  /** What a choice does besides being stored for all charts. */
  changes?: Changes
  commands?: Partial<Record<MenuCommand, () => void>>
  /** The code in usage records, where the chart shows another record than the security's own. */
  reportedCode?: () => string
}

const rights: Answers<number> = { forwardRight: 1, backwardRight: 2 }

/** How a check box stood when the menu was last used; nothing before that. */
export function savedCheck(kind: ChartKind, featureType: number, id: string): boolean | undefined {
  try {
    const [item] = rightMenusInit({ name: menuNameOf(kind, featureType), menus: [] }, [id])
    return item && !Array.isArray(item) && typeof item.checked === 'boolean'
      ? item.checked
      : undefined
  } catch {
    // A damaged record counts as none; the next choice replaces it.
    return undefined
  }
}

/** The context menu of a chart, and the keys that stand for its lines. */
export function useChartMenu(
  kind: ChartKind,
  props: Readonly<
    Pick<ChartProps, 'stockCodeKey' | 'featureType'> & {
      KLineInfoBoard?: InfoBoard
      isPlayBack?: boolean
    }
  >,
  { settings = () => ({}), offers = () => ({}), changes, commands, reportedCode }: MenuSetup,
) {
  const store = useChartStore()
  const warningEvent = useWarningEvent(() => props.stockCodeKey)
  const board = props.KLineInfoBoard instanceof KLineInfoBoard ? props.KLineInfoBoard : undefined
  const effects: Changes = {
    dataWindowYields: (yields) => board?.SetKLineInfoBoardMode(yields ? 'AUTO' : 'DRAG'),
    showsLead: store.changeIsIndexRedGreen,
    ...changes,
  }
  const actions: MenuSetup['commands'] = {
    addWarning: () => warningEvent.handleClick({ add: true }),
    ...commands,
  }

  const situation = () => ({
    kind,
    featureType: props.featureType,
    security: props.stockCodeKey,
    settings: { dataWindowYields: board?.KLineInfoBoardMode.value === 'AUTO', ...settings() },
    offers: { warnings: warningEvent.isInWarningVariety, ...offers() },
  })

  const report = (operation_type: string) =>
    void usageTracker.trackRightMenuEvent({
      operation_type,
      stock_code: reportedCode?.() ?? keyOf(props.stockCodeKey),
      stock_name: props.stockCodeKey.prod_name,
      featureType: props.featureType,
      currentType: settings().period,
      trendOrKline: kind,
    })

  /** Changes a setting; without an operation nothing is recorded. */
  function choose<Name extends keyof MenuSettings>(
    name: Name,
    value: MenuSettings[Name],
    operation?: string,
  ) {
    const isFundIndicator = kind === 'FUND' && name === 'mainIndexType'
    if (operation) report(isFundIndicator ? `主图指标-${value}` : operation)
    const stored = storedNameOf(name, situation())
    if (stored) store.change(stored, value)
    effects[name]?.(value)
  }

  const menu = () =>
    chartMenuOf({
      ...situation(),
      choose,
      run(command, operation) {
        if (operation) report(operation)
        actions?.[command]?.()
      },
      securityItem: (item, id) =>
        securityMenuItem(
          item,
          { security: props.stockCodeKey, report: (choice) => report(choice.menu) },
          id,
        ),
    })

  let opened: RightMenuConfig | undefined
  // A step through the list may still be on its way: the menu would delete the security before.
  watch(
    () => keyOf(props.stockCodeKey),
    () => closeRightMenus(opened),
  )

  return {
    choose,
    open(event: MouseEvent) {
      event.preventDefault()
      opened = props.isPlayBack ? undefined : menu()
      if (opened) openRightMenus(opened, event)
    },
    /** Keeps the state of a check box that was changed without the menu. */
    saveCheck(id: string, isChecked: boolean) {
      const config = menu()
      if (config) rightMenusUpdate(config, id, 'checked', isChecked)
    },
    /** The keys of charts of bars. Shift+Tab is left to the page: it is the way out of a chart for the keyboard. */
    pressKey(event: KeyboardEvent) {
      const { showsMainIndex, right } = settings()
      const wanted = answerTo(event, rights)
      if (wanted && right !== undefined) choose('right', wanted)
      else if (answerTo(event, { mainIndicators: true }) && showsMainIndex !== undefined)
        choose('showsMainIndex', !showsMainIndex, `${showsMainIndex ? '取消' : ''}显示主图指标`)
      else return
      event.preventDefault()
    },
  }
}
