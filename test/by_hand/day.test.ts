import { read, utils } from '@e965/xlsx'
import { expect, it } from 'vitest'
import { startUser, type User } from './user'

/** Where things are on a screen of 1600 × 900; the keyboard reaches all others. */
const positions = {
  settings: [1460, 16],
  feedback: [1436, 16],
  feedbackText: [800, 480],
  feedbackClose: [1163, 200],
  chartExport: [1254, 112],
  exportData: [1232, 147],
  exportPicture: [1232, 170],
  page: [800, 400],
} as const

const colours = {
  /** What has the keyboard, and what can be pressed next. */
  accent: 0x1d64d0,
  /** What is white, while a dialog stands before it. */
  dimmed: 0x7f7f7f,
  /** The line that Enter would take. */
  selected: 0xd6e6fb,
  /** The bars of weeks that ended lower. */
  fall: 0x07803a,
}

/** The servers of the list and the terminal's own pages; the last leads nowhere. */
const ownHosts = /^127\.0\.0\.1$|\.zuf\.localhost$|\.invalid$/

function tableIn(workbook: Buffer) {
  const { Sheets, SheetNames } = read(workbook)
  return utils.sheet_to_json(Sheets[SheetNames[0]!]!)
}

async function signInForGood(user: User) {
  // Who cannot wait presses keys at the empty window, which the engine must not answer with a question of its own.
  await user.seesTerminal()
  await user.press(...Array<string>(100).fill('F7'))
  // The frame of the first field, and then the button below.
  await user.sees(colours.accent, 900)
  await user.type('13800000001')
  await user.press('Tab')
  await user.type('Terminal-2026')
  await user.sees(colours.accent, 10_000)
  await user.press('Tab', 'Tab', 'space', 'Return')
  await user.asks('/queryservice/news/marquee')
}

async function writeToTheService(user: User) {
  await user.click(...positions.feedback)
  await user.sees(colours.accent, 1500)
  await user.click(...positions.feedbackText)
  await user.type('helo wrld')
  await user.press('Tab', 'Tab', 'Return')
  await user.asks('/web/page/feedback', 'helo wrld')
  await user.click(...positions.feedbackClose)
  // The board behind the dialog is no longer dimmed.
  await user.sees(colours.selected, 3000)
}

async function findShare(user: User) {
  await user.type('600519')
  await user.asks('/webservice/keyghost', '600519')
  await user.press('Return')
  await user.asks('/quote/v1/tick', '600519')
}

async function exportItsWeeks(user: User) {
  await user.press('F5')
  await user.asks('/quote/v1/kline', '"candle_period":"6"')
  await user.press('F8')
  await user.asks('/quote/v1/kline', '"candle_period":"7"')
  await user.sees(colours.fall, 5000)
  await user.click(...positions.chartExport)
  await user.click(...positions.exportData)
  await user.finds(/周K线 贵州茅台\.xlsx$/, (workbook) => {
    const weeks = tableIn(workbook)
    expect(weeks[0]).toMatchObject({ 收盘: 1500.25 })
    expect(weeks.length).toBeGreaterThan(400)
  })
  await user.click(...positions.chartExport)
  await user.click(...positions.exportPicture)
  // An empty picture has a few thousand bytes.
  await user.finds(/周K线 贵州茅台\.png$/, ({ length }) => expect(length).toBeGreaterThan(30_000))
}

/** The window has its title before it can be typed into: then its field has a frame, and its button is filled. */
async function isAskedForFile(user: User) {
  await user.seesWindow(/文件/)
  await user.sees(colours.accent, 2500)
}

async function downloadFromItsPage(user: User) {
  await user.press('F9')
  await user.asks('/web/research/content', '600519')
  await user.click(...positions.page)
  // The first thing there that can be pressed is a file. Before the first of all, the folder is asked for.
  await user.press('Tab', 'Return')
  await isAskedForFile(user)
  await user.press('Return')
  await user.seesWindow(/Devuzud/)
  await user.press('Return')
  await user.finds(/^A股代码表\.csv$/, (list) => expect(String(list)).toContain('600519'))
  await user.opens('.csv')
  await user.press('Escape')
}

async function saveBoard(user: User) {
  await user.type('HQ')
  await user.asks('/webservice/keyghost', 'HQ')
  await user.press('Return')
  // The chart beside the board is that of the first row.
  await user.asks('/quote/v1/real_trend')
  await user.click(...positions.page, 3)
  await user.press('Up', 'Up', 'Right', 'Return')
  await isAskedForFile(user)
  await user.type('shares')
  await user.press('Return')
  await user.finds(/^shares\.xlsx$/, (workbook) => {
    const share = { 代码: '600519', 现价: 1500.25 }
    expect(tableIn(workbook)).toContainEqual(expect.objectContaining(share))
  })
}

async function addIndexToMarquee(user: User) {
  await user.click(...positions.settings)
  await user.sees(colours.dimmed, 100_000)
  await user.sees(colours.accent, 200)
  // The third page of the dialog, and the button beside its first box.
  await user.press('Tab', 'Tab', 'Tab', 'Tab', 'Return')
  await user.sees(colours.accent, 600)
  await user.press('Tab', 'Tab', 'Tab', 'Tab', 'Return')
  await user.sees(colours.accent, 1200)
  await user.type('899050')
  await user.sees(colours.selected, 3000)
  await user.press('Return')
  // Back to the arrow that adds what was found, and on to "确定".
  await user.press(...Array<string>(8).fill('shift+Tab'), 'Return')
  await user.press(...Array<string>(6).fill('Tab'), 'Return')
  await user.keeps('899050')
  await user.press('Escape')
}

it.runIf(process.platform === 'linux')('serves a user who has nothing but hands', async () => {
  const user = await startUser()
  await user.control('price', { code: '600519.XSHG', price: '1500.25' })
  await signInForGood(user)
  await writeToTheService(user)
  await findShare(user)
  await exportItsWeeks(user)
  await downloadFromItsPage(user)
  await saveBoard(user)
  await addIndexToMarquee(user)

  await user.press('alt+F4')
  expect(await user.ended()).toBe(0)
  const hosts = user.askedHosts()
  expect(hosts).toContain('127.0.0.1')
  expect(hosts.filter((host) => !ownHosts.test(host))).toEqual([])
  user.start()
  await user.asks('/queryservice/news/marquee')
})
