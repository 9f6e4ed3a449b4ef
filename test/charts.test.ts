import { mkdirSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { launch, type Browser, type Page } from 'puppeteer-core'
import { createServer, type ViteDevServer } from 'vite'
import { afterAll, beforeAll, beforeEach, describe, expect, test } from 'vitest'
import type { REDaror } from '@/chart_engine'
import { findEngine } from '@/shell/engine/find'

/** The page offers its two charts under these names. */
declare const kline: REDaror
declare const minute: REDaror

const root = fileURLToPath(new URL('..', import.meta.url))
const pictures = `${root}test/pictures/`

let server: ViteDevServer
let browser: Browser
let page: Page
let failures: string[] = []

beforeAll(async () => {
  mkdirSync(pictures, { recursive: true })
  server = await createServer({
    configFile: `${root}vite.config.ts`,
    cacheDir: `${root}.cache/charts`,
    server: { port: 0, watch: null, hmr: false },
    logLevel: 'error',
  })
  await server.listen()
  const args = process.getuid?.() === 0 ? ['--no-sandbox'] : []
  browser = await launch({ executablePath: findEngine(), args })
  page = await browser.newPage()
  page.on('pageerror', (error) => failures.push(String(error)))
})
afterAll(async () => {
  await browser?.close()
  await server?.close()
})
beforeEach(() => {
  failures = []
  return () => expect(failures).toEqual([])
})

const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))

async function open(query: string, deviceScaleFactor = 1) {
  await page.mouse.move(0, 0)
  await page.setViewport({ width: 1200, height: 960, deviceScaleFactor })
  await page.goto(`${server.resolvedUrls!.local[0]}charts.html?${query}`)
  await page.waitForFunction(() => 'minute' in window)
  await pause(150)
}

/** What a chart shows, on white: red, green, blue and 255 for each pixel. */
async function pictureOf(id: string): Promise<Buffer> {
  const text = await page.$eval(`#${id} canvas`, (element) => {
    const { width, height } = element as HTMLCanvasElement
    const copy = new OffscreenCanvas(width, height).getContext('2d')!
    copy.fillStyle = 'white'
    copy.fillRect(0, 0, width, height)
    copy.drawImage(element as HTMLCanvasElement, 0, 0)
    const bytes = copy.getImageData(0, 0, width, height).data
    const parts: string[] = []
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
  for (let i = 0; i < a.length; i++) if (Math.abs(a[i]! - b[i]!) > 8) count++
  return count
}

/** An empty chart has next to no different colours. */
const coloursOf = async (id: string) =>
  new Set(new Uint32Array((await pictureOf(id)).buffer.slice(0))).size

const big = 'kline=1200x880&minute=0x0'
const alone = 'kline=0x0&minute=1200x600'

describe.each([1, 2])('at pixel ratio %d', (ratio) => {
  test.each([
    ['running day', 'minute', `${alone}&day=running`],
    ['half day', 'minute', `${alone}&day=half`],
    ['limit-up', 'minute', `${alone}&day=limit`],
    ['night session', 'minute', `${alone}&day=night&skin=blue`],
    ['level 7', 'kline', `${big}&zoom=7&skin=blue`],
    ['level 12', 'kline', `${big}&zoom=12`],
    ['level 16', 'kline', `${big}&zoom=16&skin=blue`],
    ['weeks', 'kline', `${big}&period=1&right=1`],
    ['close line', 'kline', `${big}&type=1&main=BOLL`],
    ['tower', 'kline', `${big}&type=5&main=SAR&zoom=9`],
  ])('draws %s', async (name, chart, query) => {
    await open(`live=0&${query}`, ratio)
    await page.screenshot({ path: `${pictures}chart ${name} ${ratio}x.png` })
    expect(await coloursOf(chart)).toBeGreaterThan(20)
  })
})

describe('a picture that is only partly drawn anew looks like a whole one', () => {
  const tickAndCompare = async (isPointerOn: boolean) => {
    if (isPointerOn) await page.mouse.move(700, 400)
    await pause(100)
    const rectangles = await page.evaluate(async () => {
      const pen = kline.CanvasElement.getContext('2d')!
      let filled = 0
      const fill = pen.fillRect.bind(pen)
      pen.fillRect = (...rectangle) => {
        filled++
        fill(...rectangle)
      }
      const bar = { ...kline.REDarorContainer!.SourceData!.Data.at(-1)! }
      const fields = ['min_time', 'preclose_px', 'open_px', 'high_px', 'low_px', 'close_px']
      for (let i = 0; i < 20; i++) {
        const close = bar.Close! * (1 + ((i % 5) - 2) / 1000)
        const { Date, YClose, Open, High, Low, Vol } = bar
        const row = [Date, YClose, Open, High, Low, close, Vol! * 100 + i * 1000, 1e7]
        const data = [row as number[]]
        const names = [...fields, 'business_amount', 'business_balance']
        kline.UpdateLastData({ data, fields: names, px_precision: 2, showVolFrame: true }, true)
        await new Promise((resolve) => setTimeout(resolve, 35))
      }
      return filled / 20
    })
    expect(rectangles).toBeLessThan(100)
    await pause(60)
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
    await page.mouse.move(400, 300)
    await pause(60)
    expect(differences(before, await pictureOf('kline'))).toBeGreaterThan(1000)
    await page.mouse.move(400, 5)
    await pause(60)
    expect(differences(before, await pictureOf('kline'))).toBe(0)
  })
})

test('the wheel and the keys zoom around the bar under the pointer', async () => {
  await open(`live=0&${big}`)
  const under = () => page.evaluate(() => kline.REDarorContainer!.cursorDataIndex)
  const level = () =>
    page.evaluate(() => (kline.REDarorContainer as unknown as { ZoomIndex: number }).ZoomIndex)
  await page.mouse.move(500, 300)
  await pause(60)
  const bar = await under()
  await page.mouse.wheel({ deltaY: -100 })
  await pause(150)
  expect(await level()).toBe(11)
  await page.keyboard.press('ArrowUp')
  await pause(60)
  expect(await level()).toBe(10)
  expect(Math.abs((await under()) - bar)).toBeLessThanOrEqual(1)
})

test('a chart of another kind takes over the canvas and leaves nothing of the old one', async () => {
  await open(`live=0&${big}`)
  const elements = () => page.$eval('#kline', (host) => host.childElementCount)
  const before = await elements()
  await page.evaluate(() => {
    for (let i = 0; i < 20; i++)
      kline.SetOption({ Type: '历史K线图', Symbol: '1.XSHG', Windows: [{ Index: 'VOL' }] })
  })
  expect(await elements()).toBe(before)
})
