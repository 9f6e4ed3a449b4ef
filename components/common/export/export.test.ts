/*
 * Runs the exports of tables and pictures against a faked platform, from the question for a path
 * to the bytes handed to the file system. Dialogs, message boxes and the writing thread are
 * replaced by fakes, while the choice of names, the making of cells and the handling of failures
 * are the real code. What was written is taken from the last call of `writeFile` and read back
 * with a spreadsheet library. The fakes are shared by all tests and emptied before each, so a test
 * sets up whatever answers it needs.
 */
import { read, utils } from '@e965/xlsx'
import { Workbook } from 'exceljs'
import { beforeEach, expect, it, onTestFinished, vi } from 'vitest'
import { sheetFile } from './sheetFile'
import type { SheetRequest } from './sheetWriter'
import { workbookOf } from './workbook'

const showDialog = vi.fn()
const writeFile = vi.fn()
const access = vi.fn()
const showMessageBox = vi.fn()
const showConfirmBox = vi.fn()
vi.mock('@/app_shell/zuf', () => ({
  zuf: fakeZuf({
    api: { platform: { showDialog }, fs: { writeFile, access }, logger: { log: vi.fn() } },
  }),
}))
vi.mock('../dialogs/boxes', () => ({ showMessageBox, showConfirmBox }))
const ElMessage = vi.fn()
vi.mock('element-plus', () => ({ ElMessage }))

/** Writes on the test's own thread. */
class WritingThread extends EventTarget {
  /**
   * Rows arrive in pieces of up to 2,000, so they are gathered until the last one, and a single
   * answer is sent for all.
   */
  private readonly all: SheetRequest['rows'][number][] = []
  async postMessage({ rows, isLast, sheetName }: SheetRequest) {
    this.all.push(...rows)
    if (!isLast) return
    const data = sheetFile(this.all, sheetName)
    this.dispatchEvent(new MessageEvent('message', { data }))
  }
  terminate() {}
}
vi.stubGlobal('Worker', WritingThread)
vi.stubGlobal('addEventListener', vi.fn())
/**
 * Loaded here and not by an import at the top: that would run before the constants above exist,
 * and the factories of the mocks read them.
 */
const { excelExport, exportNormal, getExcelPath } = await import('./excelUtils')
const { exportImage, getImageSavePath } = await import('./imageUtils')
const { tellingOfExport } = await import('./saving')

const written = (): Uint8Array<ArrayBuffer> => writeFile.mock.lastCall![0].content

// Resetting also drops the answers a test has set. Until the next one sets its own, `writeFile`
// returns undefined, which counts as a success, and `access` finds no file.
beforeEach(() => vi.resetAllMocks())

// The ending must have its dot: "xls" is a bare name and gets ".xlsx", while "out.xls" stays. The
// slash of the caption would read as a folder, so it becomes "_".
it.each([
  ['out.xls', 'out.xls'],
  ['out.csv', 'out.csv.xlsx'],
  ['xls', 'xls.xlsx'],
  [undefined, undefined],
])('saves a table chosen as %s under %s', async (filePath, path) => {
  showDialog.mockResolvedValue({ filePath })
  expect(await getExcelPath('USD/CNY')).toBe(path)
  expect(showDialog.mock.lastCall![0].options.defaultPath).toBe('USD_CNY.xlsx')
})

it.each([
  ['pic.png', 'pic.png', 'image/png'],
  ['pic.jpg', 'pic.jpg', 'image/jpeg'],
  ['pic.bmp', 'pic.bmp.jpeg', 'image/jpeg'],
])('saves a picture chosen as %s under %s', async (filePath, path, dataType) => {
  showDialog.mockResolvedValue({ filePath })
  expect(await getImageSavePath('图')).toEqual({ path, dataType })
})

// "mine" becomes "mine.xlsx", a file the system's dialog has not asked about, so the user is asked
// here. The third column is the answer; undefined means that no question may come up.
it.each([
  ['mine', 'mine.xlsx', true],
  ['mine', undefined, false],
  // The system's dialog has asked about it.
  ['mine.xlsx', 'mine.xlsx', undefined],
])(
  'replaces another file than %s only when the user agrees: %s',
  async (filePath, path, agrees) => {
    showDialog.mockResolvedValue({ filePath: `/home/${filePath}` })
    access.mockImplementation(async (file) => file === '/home/mine.xlsx')
    showConfirmBox.mockImplementation(({ onOk, onCancel }) => (agrees ? onOk : onCancel)())
    expect(await getExcelPath('行情')).toBe(path && `/home/${path}`)
    const questions = agrees === undefined ? [] : ['“mine.xlsx”已存在，是否替换？']
    expect(showConfirmBox.mock.calls.map(([{ message }]) => message)).toEqual(questions)
  },
)

it('says nothing of a picture that the user cancels', async () => {
  showDialog.mockResolvedValue({ canceled: true })
  // An empty object will do for the element, since a cancelled dialog ends the export before
  // anything is drawn.
  expect(await exportImage({} as HTMLElement)).toBe(false)
  expect(showMessageBox).not.toHaveBeenCalled()
})

it('tells the user when nothing could ask for a file', async () => {
  showDialog.mockRejectedValue(new Error('No file dialog is available'))
  expect(await getExcelPath('行情')).toBeUndefined()
  expect(showMessageBox).toHaveBeenCalledWith({ message: '目标文件保存失败！' })
})

// Without rows one empty last piece is still sent; 5,000 go as 2,000, 2,000 and 1,000.
it.each([0, 5000])('writes %i rows that another library reads as they were', async (length) => {
  const rows = Array.from({ length }, (_, row) => [`00${row}`, '=浦发银行', row / 8])
  expect(await exportNormal('out.xlsx', rows)).toBe(true)
  const { worksheets } = await new Workbook().xlsx.load(written().buffer)
  expect(worksheets.map(({ name }) => name)).toEqual(['Sheet1'])
  // Rows and cells count from 1 in this library, so both lists begin with a gap that is cut off.
  const cells = worksheets[0]!.getSheetValues().slice(1) as unknown[][]
  expect(cells.map((row) => row.slice(1))).toEqual(rows)
})

it('writes figures and times as numbers that look like their texts, and codes as texts', async () => {
  // A day is its count from the end of 1899 and a time is a fraction of a day: 14:30 is 870 of
  // 1,440 minutes. The key "75060" moves to the front, as whole numbers do in an object, but keys
  // and values keep the same order.
  const numbers = {
    '13443.40': 13443.4,
    '+0.30': 0.3,
    '-1.5': -1.5,
    '75060': 75060,
    '+1,234,560.50': 1234560.5,
    '5.07%': 0.0507,
    '2026-12-25': 46381,
    '2026-12-25,五': 46381,
    '2026/12/25 14:30': 46381 + 870 / 1440,
    '2026-12-25,09:31': 46381 + 571 / 1440,
    '14:30:05': 52205 / 86400,
  }
  // These stay texts: a leading zero, a group of two digits, no digits at all, a day and an hour
  // that do not exist, a date without its year, and 19 digits where a number holds 15.
  const others = '007 1,23 -- 0000-00-00 25:00 12-25 2026122514300512345'.split(' ')
  // "600519" stands under the caption 代码 and must stay a text, though "75060", which has no
  // caption, becomes a number.
  const texts = ['600519', ...Object.keys(numbers), ...others]
  await exportNormal('out.xlsx', [['代码'], texts])
  const sheet = read(written(), { cellNF: true }).Sheets.Sheet1!
  const cells = texts.map((_, column) => sheet[utils.encode_cell({ r: 1, c: column })])
  expect(cells.map(({ w }) => w)).toEqual(texts)
  expect(cells.map(({ v }) => v)).toEqual(['600519', ...Object.values(numbers), ...others])
})

it('writes large amounts with all their digits, and without a unit that no sum would know', async () => {
  // 2949亿 is 2949e8 and -1.53万 is -1.53e4. A unit without digits is no amount and stays the one
  // text, the "s" at the end of the types.
  const amounts = [337610211409, 0.5, '2949亿', '-1.53万', '9800', '亿']
  await exportNormal('out.xlsx', [amounts])
  const sheet = read(written()).Sheets.Sheet1!
  const cells = amounts.map((_, column) => sheet[utils.encode_cell({ r: 0, c: column })])
  const texts = ['337610211409', '0.5', '294900000000', '-15300', '9800', '亿']
  expect(cells.map(({ w }) => w)).toEqual(texts)
  expect(cells.map(({ t }) => t).join('')).toBe('nnnnns')
})

it('makes columns as wide as what they hold, but for a title above them', async () => {
  const title = ['沪铜主力历史波动率，计算周期：日线']
  await exportNormal('out.xlsx', [title, ['名称', '成交额'], ['沪深主力合约', 16905211862], ['']])
  const { Sheets } = read(written(), { cellStyles: true })
  const widths = Sheets.Sheet1!['!cols']!.map(({ wch }) => Math.round(wch!))
  // A Chinese character takes two places, so six of them need 12 and one to spare. The amount is
  // measured with two decimals, 14 characters and one more. The longer title widens nothing.
  expect(widths).toEqual(['沪深主力合约'.length * 2 + 1, '16905211862.00'.length + 1])
})

it("writes a workbook's styles", async () => {
  const workbook = await workbookOf([['代码']], 'mySheet')
  const cell = workbook.worksheets[0]!.getCell('A1')
  cell.fill = { type: 'pattern', pattern: 'solid', fgColor: { argb: 'FFFFCC00' } }
  await excelExport(workbook, 'out.xlsx')
  const { Sheets } = read(written(), { cellStyles: true })
  expect(Sheets.mySheet!.A1.s.fgColor.rgb).toBe('FFCC00')
})

// A cause is found by its code within the text of the error. ENOENT has no sentence of its own, so
// the plain message is left.
it.each([
  ['EBUSY: resource busy', '目标文件保存失败！文件被占用！'],
  ['ENAMETOOLONG: name too long', '目标文件保存失败！文件名过长！'],
  ['ENOENT: no such file', '目标文件保存失败！'],
])('tells the user of %s', async (text, message) => {
  writeFile.mockRejectedValue(new Error(text))
  expect(await exportNormal('out.xlsx', [])).toBe(false)
  expect(await excelExport(await workbookOf([]), 'out.xlsx')).toBe(false)
  expect(showMessageBox.mock.calls).toEqual([[{ message }], [{ message }]])
})

it('says that an export goes on once it takes a while, and no longer when it has failed', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const close = vi.fn()
  ElMessage.mockReturnValue({ close })
  // The failure is caught right away, as it happens while the clock is moved on and before the
  // test awaits it.
  const after = (time: number) =>
    tellingOfExport(async () => {
      await new Promise((resolve) => setTimeout(resolve, time))
      throw new Error('full')
    }).catch(({ message }) => message)

  const quick = after(100)
  await vi.runAllTimersAsync()
  expect([await quick, ElMessage.mock.calls]).toEqual(['full', []])
  const slow = after(5_000)
  // At 4 s the notice is open and the export still runs; its failure at 5 s must close it, once.
  await vi.advanceTimersByTimeAsync(4_000)
  expect([ElMessage.mock.calls.length, close.mock.calls.length]).toEqual([1, 0])
  await vi.runAllTimersAsync()
  expect([await slow, close.mock.calls.length]).toEqual(['full', 1])
})
