import { RIGHT_NAMES } from '@/chart_engine/constants/rights'
import { showMessageBox } from '@/components/common/dialogs/boxes'
import { exportNormal, getExcelPath } from '@/components/common/export/excelUtils'
import { tellingOfExport } from '@/components/common/export/saving'
import { IsFund } from '@/dictionaries/market/recordTests'
import { barKindOf, groupsOf } from './barKinds'
import { captions, type Format, sheetOf, time } from './columns'
import type { History } from './history'
import type { Subject } from './requests'

const periodNames: Partial<Record<number, string>> = {
  1: '1分钟',
  2: '5分钟',
  3: '15分钟',
  4: '30分钟',
  5: '60分钟',
  13: '120分钟',
  14: '240分钟',
  6: '日线',
  7: '周线',
  8: '月线',
  9: '年线',
}

/** "历史成交", and "日线前复权". */
export function namesOf({ security, period, mode }: Subject) {
  return {
    name: IsFund(security) ? captions.fundHistoryDealTitle : captions.historyDealTitle,
    manner: (periodNames[period] ?? '') + (barKindOf(security).isAdjusted ? RIGHT_NAMES[mode] : ''),
  }
}

/** Bars of minutes are loaded until there are so many, and a file holds the newest of them. */
const [ENOUGH_MINUTES, MINUTES_OF_A_FILE] = [3_000, 2_400]

interface Download {
  format: Format
  /** The code as users know it. */
  code: string
  loadOlder: () => Promise<unknown>
}

/** Writes a history to a file: of one series all that the server has, of two what is loaded. */
export async function download(history: History, { format, code, loadOlder }: Download) {
  const { name, manner } = namesOf(history.subject)
  const path = await getExcelPath(`${manner}${name}_${code}`)
  if (!path) return
  const isSingle = groupsOf(history.kind).length === 1
  const wanted = !isSingle ? 0 : format.isByMinutes ? ENOUGH_MINUTES : Infinity
  await tellingOfExport(async () => {
    try {
      while (history.hasOlder && history.rows.length < wanted) await loadOlder()
      await history.refreshNewest()
    } catch {
      showMessageBox({ message: `${name}未能加载，导出失败，请重试。` })
      return
    }
    const rows =
      isSingle && format.isByMinutes ? history.rows.slice(-MINUTES_OF_A_FILE) : history.rows
    await exportNormal(path, sheetOf([time, ...history.kind.columns], rows, format))
  })
}
