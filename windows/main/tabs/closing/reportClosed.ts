/*
 * Sends the usage report for a closed tab, taking the present as its closing time and filling in a
 * missing origin or menu id.
 */
import { zuf } from '@/app_shell/zuf'
import { nowText } from '@/dictionaries/time/dates'
import type { Tab } from '../tab'

export const reportClosed = ({ name, menuId, operation_mode, menu_open_time }: Tab) =>
  void zuf.api.sa.track({
    eventName: 'terminal_main_menu_close',
    operation_mode: operation_mode ?? '左侧导航菜单',
    menu_name: name,
    menu_third_cate: name,
    menu_id: menuId ?? 0,
    menu_open_time,
    menu_close_time: nowText(),
  })
