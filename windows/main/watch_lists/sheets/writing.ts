/*
 * Builds an Excel workbook that lists securities beside a guide to the market codes, and writes it
 * out. It serves as an import template with two sample rows and as the export of one group. Both
 * ask for a path first and stop if they get none; only then does `sheetOf` fill and style the
 * sheet that `excelExport` receives.
 */
import type { Cell } from 'exceljs'
import type { OptionalGroup, Watched } from '@/app_shell/records/watchLists'
import { excelExport, getExcelPath } from '@/components/common/export/excelUtils'
import { workbookOf } from '@/components/common/export/workbook'

const captions = ['证券代码（必填）', '证券名称（可选）', '市场代码（可选）']

const note =
  '*说明：导入文件中第一列证券代码是必填项，第二列证券名称、第三列市场代码是选填项。' +
  '当某代码跨市场重复时（如000001表示平安银行或上证指数），建议填入证券名称或市场代码。'

const markets = [
  ['上海证券交易所', 'XSHG'],
  ['深圳证券交易所', 'XSHE'],
  ['上海期货交易所', 'XSGE'],
  ['大连商品交易所', 'XDCE'],
  ['郑州商品交易所', 'XZCE'],
  ['中金期货交易所', 'CCFX'],
  ['上海黄金交易所', 'SHGE'],
  ['上海能源交易中心', 'XINE'],
  ['上海商品期权', 'XSGE-O'],
]

const samples: Watched[] = [
  { prod_code: '600000', prod_name: '浦发银行', finance_mic: 'XSHG' },
  { prod_code: '000001', prod_name: '平安银行', finance_mic: 'XSHE' },
]

/**
 * For the columns A to F in turn; the narrow D stays empty, as a gap between the securities and
 * the guide.
 */
const widths = [16, 16, 16, 5, 16, 6]
const margins = { left: 0.7, right: 0.7, top: 0.75, bottom: 0.75, header: 0.3, footer: 0.3 }
const font = { name: '宋体', size: 11, color: { argb: 'FFFF0000' } }
const thin = { style: 'thin' } as const
const border = { top: thin, left: thin, bottom: thin, right: thin }
/** What the user types into such a cell keeps its leading zeros, also in the empty rows below. */
const TEXT = '@'

/** Securities in the columns A to C, and beside them what helps to fill in more. */
export async function sheetOf(securities: readonly Watched[]) {
  const rows = securities.map(({ prod_code, prod_name = '', finance_mic }) => [
    prod_code,
    prod_name,
    finance_mic,
  ])
  const workbook = await workbookOf([captions, ...rows], 'mySheet')
  const sheet = workbook.worksheets[0]!
  sheet.pageSetup.margins = margins
  widths.forEach((width, index) => (sheet.getColumn(index + 1).width = width))
  sheet.getColumn(1).numFmt = TEXT

  sheet.getCell('E1').value = note
  sheet.mergeCells('E3:F3')
  sheet.getCell('E3').value = '常用市场代码'
  // Row 3 holds the heading, so the first market stands in row 4 and the ninth in row 12.
  markets.forEach(([name, code], index) => {
    sheet.getCell(`E${index + 4}`).value = name
    sheet.getCell(`F${index + 4}`).value = code
  })

  // The new style replaces the cell's whole style, so the text format has to be in it again. E1
  // becomes bold without a border, E3 bold with one, F5 gets only the border, and A2 neither.
  function dress(cell: Cell) {
    const { row, col } = cell.fullAddress
    const isOfMarkets = col > 4 && row > 2
    const bold = row === 1 || (isOfMarkets && row === 3)
    cell.style = { numFmt: TEXT, font: { ...font, bold }, ...(isOfMarkets && { border }) }
  }
  // Visits only cells that have a value, so it has to come after everything is filled in.
  sheet.eachRow((row) => row.eachCell(dress))
  return workbook
}

export async function downloadTemplate() {
  const path = await getExcelPath('成份股模板')
  if (path) await excelExport(await sheetOf(samples), path)
}

/** `begun` is told once the user has said where to. */
export async function exportGroup({ name, items }: OptionalGroup, begun: () => void) {
  const path = await getExcelPath(name)
  if (!path) return
  begun()
  await excelExport(await sheetOf(items), path)
}
