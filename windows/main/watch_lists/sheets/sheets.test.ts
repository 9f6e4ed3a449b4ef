/*
 * Checks the way from a workbook to securities and back. Sheets are built in memory, some of them
 * damaged byte by byte, and given to readRows; its rows have the shape that matchRows takes. The
 * last test writes a sheet with sheetOf and expects the same securities when it is read again.
 */
import { CFB, utils, write } from '@e965/xlsx'
import { Workbook } from 'exceljs'
import { expect, it, vi } from 'vitest'

vi.mock('@/app_shell/zuf', () => ({ zuf: {} }))
vi.mock('@/components/common/dialogs/boxes', () => ({}))
const { workbookBytes } = await import('@/components/common/export/workbook')
const { matchRows } = await import('./matching')
const { readRows } = await import('./reading')
const { sheetOf } = await import('./writing')

const row = (prod_code: string, prod_name = '', finance_mic = '') => ({
  prod_code,
  prod_name,
  finance_mic,
})

/**
 * Three products share the code 000001, so market, name or rank has to decide; 600000 stands
 * alone.
 */
const products = [
  { ...row('000001', '成长混合', 'QPLRVT'), hq_type_code: 'QPLRVT' },
  { ...row('000001', '上证指数', 'XSHG'), hq_type_code: 'MRI' },
  { ...row('000001', '平安银行', 'XSHE'), hq_type_code: 'ESA.M' },
  { ...row('600000', '浦发银行', 'XSHG'), hq_type_code: 'ESA.M' },
]

// The market outweighs the name: XSHG gives the index although the bank is named. Without a usable
// hint the share on XSHE ranks first. A sole candidate is taken even from another market, but "1"
// is not padded to 000001.
it.each([
  [row('000001'), products[2]],
  [row('000001', '平安银行', 'XSHG'), products[1]],
  [row('000001', '上证指数', 'XNAS'), products[1]],
  [row('000001', '别的名字'), products[2]],
  [row('000001', '', 'of'), { ...row('000001', '成长混合', 'OF'), hq_type_code: '' }],
  [row('600000', '别的名字', 'XSHE'), products[3]],
  [row('1', '平安银行'), undefined],
  [row(''), undefined],
])('matches %j', (given, match) => expect(matchRows([given], products as never)[0]).toEqual(match))

it.each(['xlsx', 'biff8'] as const)(
  'reads the rows that hold something in A to C: %s',
  (bookType) => {
    const sheet = utils.aoa_to_sheet([['代码'], ['600000', '浦发银行'], [], [1, null, 'XSHE']])
    // Row 9 has text only in column AB, so it must not count.
    utils.sheet_add_aoa(sheet, [['说明']], { origin: 'AB9' })
    const bytes = write(utils.book_new(sheet), { type: 'buffer', bookType }) as Uint8Array
    expect(readRows(bytes)).toEqual([row('600000', '浦发银行'), row('1', '', 'XSHE')])
  },
)

const packed = () =>
  CFB.read(write(utils.book_new(utils.aoa_to_sheet([['代码'], ['600000']])), { type: 'buffer' }), {
    type: 'buffer',
  })

it('refuses a row that no sheet has', () => {
  const file = packed()
  const { content } = CFB.find(file, '/xl/worksheets/sheet1.xml')!
  const text = new TextDecoder().decode(Uint8Array.from(content))
  // Row 400,000,000 lies far beyond the 1,048,576 that a sheet can have.
  const damaged = new TextEncoder().encode(text.replace('r="A2"', 'r="A400000000"'))
  CFB.utils.cfb_add(file, '/xl/worksheets/sheet1.xml', damaged)
  const bytes = CFB.write(file, { type: 'buffer', fileType: 'zip' }) as Uint8Array
  expect(readRows(bytes)).toBeUndefined()
})

it('does not unpack what would fill the memory', () => {
  const bytes = CFB.write(packed(), { type: 'buffer', fileType: 'zip' }) as Buffer
  const firstPart = bytes.indexOf('PK\u0001\u0002')
  // The central directory of a zip file states the unpacked size 24 bytes into each entry. 1.5
  // billion exceeds the limit of 2 ** 29, though the file itself is tiny.
  bytes.writeUInt32LE(1_500_000_000, firstPart + 24)
  expect(readRows(bytes)).toBeUndefined()
})

it('reads plain text under the name of a workbook, in either encoding', () => {
  // A name in GB18030, which is not valid UTF-8, so decoding has to fall back.
  const bank = [0xc6, 0xd6, 0xb7, 0xa2, 0xd2, 0xf8, 0xd0, 0xd0]
  const old = [...Buffer.from('code\tname\r\n="000001"\t'), ...bank, ...Buffer.from(' \r\n')]
  expect(readRows(Uint8Array.from(old))).toEqual([row('000001', '浦发银行')])
  const text = new TextEncoder().encode('代码\t名称\n000002 \t万科Ａ\tＸＳＨＥ\n０００００１')
  // Code and market lose their full width, while the name keeps its wide letter.
  expect(readRows(text)).toEqual([row('000002', '万科Ａ', 'XSHE'), row('000001')])
})

it.each(['', 'no workbook', 'PK\u0003\u0004 half a file'])('cannot read %j', (text) =>
  expect(() => readRows(new TextEncoder().encode(text))).toThrow(/./),
)

// The notes reach down to row 12. Twelve securities and the caption need 13.
it.each([
  [1, 'A1:F12'],
  [12, 'A1:F13'],
])('writes %i securities beside the notes, and reads them back', async (count, range) => {
  const securities = Array.from({ length: count }, (_, index) => row(`0000${index}`, '名', 'XSHE'))
  const workbook = await sheetOf(securities)
  const sheet = workbook.getWorksheet('mySheet')!
  expect(String(sheet.dimensions)).toBe(range)
  expect(['E3', 'F12', 'A2'].map((address) => sheet.getCell(address))).toMatchObject([
    { value: '常用市场代码', font: { bold: true }, isMerged: true },
    { value: 'XSGE-O', font: { bold: false }, border: { right: { style: 'thin' } } },
    { font: { name: '宋体', bold: false }, border: undefined },
  ])
  const bytes = await workbookBytes(workbook)
  expect(readRows(bytes)).toEqual(securities)
  // A code that is added keeps its zeros.
  const { worksheets } = await new Workbook().xlsx.load(bytes.buffer)
  expect(worksheets[0]!.getCell('A99').numFmt).toBe('@')
})
