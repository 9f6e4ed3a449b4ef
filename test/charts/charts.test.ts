/*
 * Draws the chart engine's charts on a bare page served by Vite, and judges them by their pixels
 * and by the engine's own state. One server and one page serve all tests, but `open` loads the
 * page anew with a query for sizes, day, zoom and indicators, and waits until no redraw is
 * pending. `judge` holds one picture against the chart's data, while `pictureOf` and `differences`
 * compare two pictures. Errors thrown in the page gather in `failures` and fail the test in which
 * they occur.
 */
import { mkdirSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { launch, type Browser, type Page } from 'puppeteer-core'
import { createServer, type ViteDevServer } from 'vite'
import { afterAll, beforeAll, beforeEach, describe, expect, onTestFinished, test } from 'vitest'
import { startBackend } from '@/backend'
import type { BarSeries, REDaror } from '@/chart_engine'
import type { KLineChartContainer } from '@/chart_engine/kline/klineChartContainer'
import { findEngine } from '@/shell/engine/find'
import { PATIENCE } from '../support/terminal'

/** The page offers its charts under these names. */
declare const kline: REDaror
declare const minute: REDaror
declare const share: REDaror

const root = fileURLToPath(new URL('../..', import.meta.url))
const pictures = `${root}test/pictures/`

let server: ViteDevServer
let browser: Browser
let page: Page
let failures: string[] = []

beforeAll(async () => {
  mkdirSync(pictures, { recursive: true })
  // Port 0 takes any free port, so `open` has to read the address from the running server.
  // Watching and hot reload are off, so a saved file cannot reload the page during a test.
  server = await createServer({
    configFile: `${root}vite.config.ts`,
    cacheDir: `${root}.cache/charts`,
    server: { port: 0, watch: null, hmr: false },
    logLevel: 'error',
  })
  await server.listen()
  // Chromium refuses to start as root with its sandbox on. Where the platform has no `getuid`,
  // nothing is added.
  const args = process.getuid?.() === 0 ? ['--no-sandbox'] : []
  browser = await launch({ executablePath: findEngine(), args })
  page = await browser.newPage()
  page.setDefaultTimeout(PATIENCE)
  page.on('pageerror', (error) => failures.push(String(error)))
})
afterAll(async () => {
  // Either may be undefined if the setup failed half-way; the first error is then not covered by a
  // second one.
  await browser?.close()
  await server?.close()
})
beforeEach(() => {
  failures = []
  // Vitest runs a function returned from `beforeEach` after the test, so each test answers for its
  // own page errors.
  return () => expect(failures).toEqual([])
})

/** Until both charts have drawn all that they were asked to. */
const drawn = () =>
  page.waitForFunction(() =>
    [kline, minute].every(({ REDarorContainer: chart }) => !chart!.redraw.isPending),
  )

async function pointAt(x: number, y: number) {
  const cursor = () => page.evaluate(() => JSON.stringify(kline.REDarorContainer!.LastPoint))
  // The move is handled later than the call returns, and `drawn` alone would find nothing pending
  // yet. The cursor must therefore change first, which means that the target has to differ from
  // the present position.
  const before = await cursor()
  await page.mouse.move(x, y)
  await expect.poll(cursor).not.toBe(before)
  await drawn()
}

async function open(query: string, deviceScaleFactor = 1) {
  // The pointer is parked in the corner, so that a new page does not start with a cursor left from
  // the test before.
  await page.mouse.move(0, 0)
  await page.setViewport({ width: 1200, height: 960, deviceScaleFactor })
  await page.goto(`${server.resolvedUrls!.local[0]}charts.html?${query}`)
  // `drawn` reads the page's charts by name, and they do not exist until the page's script has
  // run.
  await page.waitForFunction(() => 'minute' in window)
  await drawn()
}

/** What a chart shows, on white: red, green, blue and 255 for each pixel. */
async function pictureOf(id: string): Promise<Buffer> {
  const text = await page.$eval(`#${id} canvas`, (element) => {
    const { width, height } = element as HTMLCanvasElement
    const copy = new OffscreenCanvas(width, height).getContext('2d')!
    // The canvas may be transparent in places. White beneath it gives every pixel a definite
    // colour, so two pictures can be compared byte by byte.
    copy.fillStyle = 'white'
    copy.fillRect(0, 0, width, height)
    copy.drawImage(element as HTMLCanvasElement, 0, 0)
    const bytes = copy.getImageData(0, 0, width, height).data
    const parts: string[] = []
    // The bytes are turned into text in pieces, because spreading a whole picture into one call
    // would exceed the number of arguments an engine accepts.
    for (let i = 0; i < bytes.length; i += 32768)
      parts.push(String.fromCharCode(...bytes.subarray(i, i + 32768)))
    return btoa(parts.join(''))
  })
  return Buffer.from(text, 'base64')
}

/** Pixels that look different. The edges of lines may differ by a shade. */
function differences(a: Buffer, b: Buffer): number {
  expect(a.length).toBe(b.length)
  let count = 0
  // Counts bytes, not whole pixels: one that changes in red, green and blue adds three. A
  // difference of 8 still passes, 9 counts.
  for (let i = 0; i < a.length; i++) if (Math.abs(a[i]! - b[i]!) > 8) count++
  return count
}

/**
 * Judges a picture by the chart's data: the share of the visible closes at which one of the prices' colours stands,
 * and whether each window has a line or bars in it, and figures beside it.
 */
const judge = (id: 'kline' | 'minute', colorNames: string[]) =>
  page.evaluate(
    (name, variables) => {
      const { CanvasElement: canvas, REDarorContainer: container } = { kline, minute }[name]
      const { Frame, viewport, mainLength } = container!
      // Works on a copy, so that measuring leaves the chart's own canvas untouched.
      const pen = new OffscreenCanvas(canvas.width, canvas.height).getContext('2d')!
      const pixels = (x: number, y: number, width: number, height: number) => {
        const bytes = pen.getImageData(x, y, width, height).data
        return Array.from({ length: bytes.length / 4 }, (_, i) => [
          ...bytes.subarray(4 * i, 4 * i + 4),
        ])
      }
      const skin = getComputedStyle(document.documentElement)
      // Painting one pixel turns whatever notation the skin uses into red, green, blue and alpha.
      // That pixel is cleared before the chart is copied, or it would shine through where the
      // chart is transparent.
      const colors = variables.map((variable) => {
        pen.fillStyle = skin.getPropertyValue(variable)
        pen.fillRect(0, 0, 1, 1)
        return pixels(0, 0, 1, 1)[0]!
      })
      pen.clearRect(0, 0, 1, 1)
      pen.drawImage(canvas, 0, 0)

      const isPrice = (pixel: number[]) =>
        pixel[3]! > 90 &&
        colors.some((color) => [0, 1, 2].every((i) => Math.abs(color[i]! - pixel[i]!) < 40))
      // The view may reach past the last bar: with offset 900, count 200 and 1000 bars, the 100
      // bars from 900 to 999 are judged.
      const shown = (Frame.Data as BarSeries).Data.slice(
        viewport.offset,
        Math.min(mainLength, viewport.offset + viewport.count),
      )
      // Searches a small square around the close, 5 by 5 pixels at ratio 1 and 9 by 9 at ratio 2,
      // since lines get thicker with the ratio.
      const reach = 2 * devicePixelRatio
      // `slot` counts from the first visible bar, not from the first bar of the data, as the
      // frame's X positions do.
      const hits = shown.filter(({ Close }, slot) => {
        const [x, y] = [Frame.GetXFromIndex(slot), Frame.GetYFromData(Close!)]
        return pixels(x - reach, y - reach, 2 * reach + 1, 2 * reach + 1).some(isPrice)
      })

      // The strongest and weakest channel must lie more than 80 apart, which rules out greys such
      // as 120,120,120.
      const isColored = ([red, green, blue, alpha]: number[]) =>
        alpha! > 90 && Math.max(red!, green!, blue!) - Math.min(red!, green!, blue!) > 80
      const windows = Frame.SubFrame.map(({ Frame: { ChartBorder: border } }) => {
        // The edges are moved in by two pixels, so that the border itself is not taken for a line
        // or a figure.
        const [top, right] = [border.GetTopTitle() + 2, border.GetRight() + 2]
        const height = border.GetBottom() - 2 - top
        return {
          hasValues: pixels(border.GetLeft() + 2, top, 200, height).filter(isColored).length > 50,
          hasFigures: pixels(right, top, canvas.width - right, height).some(
            ([, , , alpha]) => alpha! > 90,
          ),
        }
      })
      return { width: canvas.width, closesDrawn: hits.length / shown.length, windows }
    },
    id,
    colorNames,
  )

const bars = ['up', 'down', 'flat'].map((way) => `--common-stock-${way}-color`)
const line = ['--chart-trend-mainLine-color']
const text = ['--chart-default-text-color']

/**
 * A chart of 0x0 is left out of the picture, so the one under test has the page to itself.
 */
const big = 'kline=1200x880&minute=0x0'
const alone = 'kline=0x0&minute=1200x600'

describe.each([1, 2])('at pixel ratio %d', (ratio) => {
  test.each<[string, 'kline' | 'minute', string, string[]]>([
    ['running day', 'minute', `${alone}&day=running`, line],
    ['half day', 'minute', `${alone}&day=half`, line],
    ['limit-up', 'minute', `${alone}&day=limit`, line],
    ['night session', 'minute', `${alone}&day=night&skin=blue`, line],
    ['level 7', 'kline', `${big}&zoom=7&skin=blue`, bars],
    ['level 12', 'kline', `${big}&zoom=12`, bars],
    ['level 16', 'kline', `${big}&zoom=16&skin=blue`, bars],
    ['weeks', 'kline', `${big}&period=1&right=1`, bars],
    ['close line', 'kline', `${big}&type=1&main=BOLL`, text],
    ['tower', 'kline', `${big}&type=5&main=SAR&zoom=9`, bars],
  ])('draws %s', async (name, chart, query, colors) => {
    await open(`live=0&${query}`, ratio)
    await page.screenshot({ path: `${pictures}chart ${name} ${ratio}x.png` })
    const { width, closesDrawn, windows } = await judge(chart, colors)
    expect(width).toBe(1200 * ratio)
    expect(closesDrawn).toBeGreaterThan(0.9)
    expect(windows).toEqual(
      Array(chart === 'kline' ? 4 : 3).fill({ hasValues: true, hasFigures: true }),
    )
  })
})

describe('a picture that is only partly drawn anew looks like a whole one', () => {
  const tickAndCompare = async (isPointerOn: boolean) => {
    if (isPointerOn) await pointAt(700, 400)
    const rectangles = await page.evaluate(async () => {
      // Counts the filled rectangles by wrapping the method on this one context; `bind` keeps the
      // original attached to it.
      const pen = kline.CanvasElement.getContext('2d')!
      let filled = 0
      const fill = pen.fillRect.bind(pen)
      pen.fillRect = (...rectangle) => {
        filled++
        fill(...rectangle)
      }
      const bar = { ...kline.REDarorContainer!.SourceData!.Data.at(-1)! }
      const fields = ['min_time', 'preclose_px', 'open_px', 'high_px', 'low_px', 'close_px']
      for (let i = 0; i <= 20; i++) {
        // The first tick after a whole draw finds nothing to compare itself with.
        if (i === 1) filled = 0
        // The close swings between 0.998 and 1.002 of its old value in steps of a thousandth, so
        // the ticks go both up and down.
        const close = bar.Close! * (1 + ((i % 5) - 2) / 1000)
        const { Date, YClose, Open, High, Low, Vol } = bar
        const row = [Date, YClose, Open, High, Low, close, Vol! * 100 + i * 1000, 1e7]
        const data = [row as number[]]
        const names = [...fields, 'business_amount', 'business_balance']
        kline.UpdateLastData({ data, fields: names, px_precision: 2, showVolFrame: true }, true)
        // Each tick is drawn before the next is sent; otherwise several could merge into one
        // redraw and the average would come out too low.
        while (kline.REDarorContainer!.redraw.isPending) await new Promise(requestAnimationFrame)
      }
      return filled / 20
    })
    // Guards the comparison that follows, which would also succeed if each tick drew everything
    // anew.
    expect(rectangles).toBeLessThan(100)
    const partly = await pictureOf('kline')
    await page.evaluate(() => kline.REDarorContainer!.DrawStart())
    expect(differences(partly, await pictureOf('kline'))).toBe(0)
  }

  test.each([
    ['', false],
    ['with the pointer on the chart', true],
  ])('after live ticks %s', async (_name, isPointerOn) => {
    await open(`live=0&${big}&zoom=11`)
    await tickAndCompare(isPointerOn)
  })

  test('after the pointer came and went', async () => {
    await open(`live=0&${big}`)
    const before = await pictureOf('kline')
    await pointAt(400, 300)
    expect(differences(before, await pictureOf('kline'))).toBeGreaterThan(1000)
    // So near the top the cursor's lines are gone, yet the position still changes, as `pointAt`
    // requires.
    await pointAt(400, 5)
    expect(differences(before, await pictureOf('kline'))).toBe(0)
  })
})

test('the wheel and the keys zoom around the bar under the pointer', async () => {
  await open(`live=0&${big}`)
  const under = () => page.evaluate(() => kline.REDarorContainer!.cursorDataIndex)
  const level = () =>
    page.evaluate(() => (kline.REDarorContainer as unknown as { ZoomIndex: number }).ZoomIndex)
  await pointAt(500, 300)
  const bar = await under()
  await page.mouse.wheel({ deltaY: -100 })
  await expect.poll(level).toBe(11)
  await page.keyboard.press('ArrowUp')
  await expect.poll(level).toBe(10)
  // Bars have whole places on the screen, so the one under the pointer may shift by one.
  expect(Math.abs((await under()) - bar)).toBeLessThanOrEqual(1)
})

test('a zoomed window shows every pixel of a chart as it was drawn', async () => {
  await open(`live=0&${big}`)
  const session = await page.createCDPSession()
  // A width and height of 0 keep the window's size, so only the scale changes.
  const zoomed = { width: 0, height: 0, mobile: false, scale: 1.3, deviceScaleFactor: 1.3 }
  await session.send('Emulation.setDeviceMetricsOverride', zoomed)
  onTestFinished(() => session.detach())
  await page.waitForFunction(() => devicePixelRatio > 1)
  await drawn()

  const area = await page.evaluate(() => {
    const { CanvasElement: canvas } = kline
    const pen = canvas.getContext('2d')!
    const squares = pen.createImageData(canvas.width, canvas.height)
    // Sets whole pixels at once in a chessboard of black and white. The row number is added
    // because with an even width each row would otherwise start alike and give stripes.
    new Uint32Array(squares.data.buffer).forEach((_, i, pixels) => {
      const isBlack = (i + Math.floor(i / canvas.width)) % 2
      pixels[i] = isBlack ? 0xff000000 : 0xffffffff
    })
    pen.putImageData(squares, 0, 0)
    const { left, top } = canvas.getBoundingClientRect()
    // Turns page lengths into device pixels: at 1.3 the 400 become 520 + 2 = 522. The two extra
    // pixels also move the start inside the canvas.
    return [left, top, 400, 400].map((length) => Math.ceil(length * devicePixelRatio) + 2)
  })
  const { data } = await session.send('Page.captureScreenshot', { format: 'png' })
  const shades = await page.evaluate(
    async (picture, [left, top, width, height]) => {
      const shot = await createImageBitmap(await (await fetch(picture)).blob())
      const pen = new OffscreenCanvas(shot.width, shot.height).getContext('2d')!
      pen.drawImage(shot, 0, 0)
      const { data: bytes } = pen.getImageData(left!, top!, width!, height!)
      // Any scaling of the canvas would blend black with white into greys. Only 0 and 255 may
      // occur, and alpha is 255 as well.
      return [...new Set(bytes)].sort((a, b) => a - b)
    },
    `data:image/png;base64,${data}`,
    area,
  )
  expect(shades).toEqual([0, 255])
})

test('a chart of another kind takes over the canvas and leaves nothing of the old one', async () => {
  await open(`live=0&${big}`)
  const elements = () => page.$eval('#kline', (host) => host.childElementCount)
  const takeOver = (times: number) =>
    page.evaluate((count) => {
      for (let i = 0; i < count; i++)
        kline.SetOption({ Type: '历史K线图', Symbol: '1.XSHG', Windows: [{ Index: 'VOL' }] })
    }, times)
  const first = await elements()
  await takeOver(1)
  const second = await elements()
  expect(second).toBeLessThanOrEqual(first)
  // Twenty more takeovers must not add an element; a single one could hide a small leftover each
  // time.
  await takeOver(20)
  expect(await elements()).toBe(second)
})

test("draws a share's cost lines and events from a host's requests", async () => {
  const backend = await startBackend({ date: 20261225, clock: '14:00', speed: 0, securities: 600 })
  // Registered at once, so the backend is closed even if a later step fails.
  onTestFinished(() => backend.close())
  await open(`live=0&minute=0x0&kline=0x0&site=${backend.url}`)
  await page.waitForSelector('#crossings::-p-text(上穿成本50)')
  const read = () =>
    page.evaluate(() => {
      const chart = share.REDarorContainer as unknown as KLineChartContainer
      // Events are matched to bars by date: for each kind, at least one must fall on a day the
      // chart has.
      const days = new Set(chart.SourceData!.Data.map(({ Date }) => Date))
      const last = chart.mainLength - 1
      return {
        costs: chart.WindowIndex[0]!.OutVar.map(({ values }) => values[last]!),
        onBars: chart.ChartInfo.map(({ Data }) => Data!.some(({ Date }) => days.has(Date))),
      }
    })
  await expect.poll(async () => (await read()).onBars).toEqual([true, true, true])
  const { costs } = await read()
  // The set drops duplicates and the sort puts the highest first, so the costs must be strictly
  // falling; two equal ones fail too.
  expect(costs).toEqual([...new Set(costs)].sort((a, b) => b - a))
  await page.screenshot({ path: `${pictures}chart of a share.png` })
})
