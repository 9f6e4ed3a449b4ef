/**
 * The chart engine beside two libraries, in one run: main-thread milliseconds for each frame drawn, at
 * one tick a frame and at one scroll step a frame. 5,000 bars, some 570 of them visible, with volume.
 * Then the same with ten lines of indicators, on a screen with two pixels for one.
 * An option chooses another measurement, from the table at the end.
 */
import type { Page } from 'puppeteer-core'
import { median, report } from '../ratios'
import { metersOf, type Meters } from '../support/meters'
import { withOwnPage } from '../support/ownPage'
import type { bench as PageBench } from './chartPage'

declare const bench: typeof PageBench

const VIEWPORT = { width: 1200, height: 600 }
const FRAMES = 240
/** Half of what the faster library takes. */
const AIM = 0.5
const ROUNDS = 3
const LIBRARIES = ['lightweight-charts', 'klinecharts'] as const
/** Our chart as users fill it. */
const FILLED = ['toolbars', '50 drawings', '50 drawings, 5 overlays'] as const
const RANGES = ['500 in view', '5,000 in view'] as const
const DAYS = ['1 day in view', '20 days in view'] as const
type Name = Parameters<typeof bench.open>[0]

/** All that the main thread does for a frame. */
async function perFrame(page: Page, meters: Meters, kind: 'tick' | 'scroll' | 'cursor') {
  const before = await meters.time()
  const frames = await page.evaluate((k, n) => bench.run(k, n), kind, FRAMES)
  return ((await meters.time()) - before) / frames
}

async function measure(page: Page, name: Name) {
  await page.reload()
  const meters = await metersOf(page)
  const open = await meters.timeOf(() => page.evaluate((n) => bench.open(n), name))
  // The chart scrolls there and back: the newest bar, which trades, is in view.
  await page.evaluate(() => bench.run('scroll', 200))
  const visible = await page.evaluate(() => bench.visible())
  const tick = await perFrame(page, meters, 'tick')
  // A view of all bars has nowhere to scroll to.
  const isRange = name.endsWith('in view')
  const scroll = isRange ? NaN : await perFrame(page, meters, 'scroll')
  const cursor = isRange ? await perFrame(page, meters, 'cursor') : NaN
  return { visible, open, tick, scroll, cursor }
}

type Figures = Awaited<ReturnType<typeof measure>>

/** Measures all charts in turns, so that a busy moment of the machine meets each of them. */
async function inTurns(page: Page, names: readonly Name[]) {
  const rounds = new Map<Name, Figures[]>()
  for (let round = 0; round < ROUNDS; round++) {
    for (const name of names)
      rounds.set(name, [...(rounds.get(name) ?? []), await measure(page, name)])
  }
  const middle = (name: Name, key: keyof Figures) =>
    median(rounds.get(name)!.map((round) => round[key]))
  const rows = names.map((name) => ({
    chart: name,
    'visible bars': middle(name, 'visible'),
    'first draw ms': +middle(name, 'open').toFixed(1),
    'tick ms/frame': +middle(name, 'tick').toFixed(2),
    'scroll ms/frame': +middle(name, 'scroll').toFixed(2),
  }))
  console.table(rows)
  return middle
}

/** How our chart's figures stand to those of the faster library. */
async function besideLibraries(page: Page, lines: '' | ', ten lines' = '') {
  const [own, ...others] = (['devuzud', ...LIBRARIES] as const).map(
    (name) => `${name}${lines}` as const,
  )
  const middle = await inTurns(page, [own!, ...others])
  return (key: keyof Figures) =>
    middle(own!, key) / Math.min(...others.map((name) => middle(name, key)))
}

async function compareSharp(page: Page) {
  await page.setViewport({ ...VIEWPORT, deviceScaleFactor: 2 })
  const besideFaster = await besideLibraries(page, ', ten lines')
  report('the same with ten lines, on a sharp screen', besideFaster('scroll'), AIM)
}

async function compareLibraries(page: Page) {
  const besideFaster = await besideLibraries(page)
  for (const kind of ['tick', 'scroll'] as const)
    report(`chart beside the faster library: ${kind}`, besideFaster(kind), AIM)
  await compareSharp(page)
}

async function compareFilled(page: Page) {
  const middle = await inTurns(page, ['devuzud', ...FILLED])
  for (const kind of ['tick', 'scroll'] as const)
    for (const name of FILLED) {
      const ratio = middle(name, kind) / middle('devuzud', kind)
      console.log(`${kind} with ${name}: ${ratio.toFixed(2)} of the bare chart`)
    }
}

async function compareRanges(page: Page) {
  const middle = await inTurns(page, RANGES)
  for (const kind of ['cursor', 'tick'] as const) {
    const [few, many] = RANGES.map((name) => middle(name, kind))
    console.log(`${kind} with 5,000 bars in view: ${(many! / few!).toFixed(2)} of that with 500`)
  }
}

/** A push into twenty days of a currency beside one into a day. */
async function compareDays(page: Page) {
  const ratios: number[] = []
  for (let round = 0; round < ROUNDS; round++) {
    const [one, twenty] = [await measure(page, DAYS[0]), await measure(page, DAYS[1])]
    console.table([one, twenty], ['visible', 'open', 'tick'])
    ratios.push(twenty.tick / one.tick)
  }
  console.log(`a push into 20 days costs ${median(ratios).toFixed(2)} times one into a day`)
}

/** The first workbook, which finds the code cold, is not counted. */
async function exporting(page: Page) {
  const { timeOf } = await metersOf(page)
  const times: number[] = []
  for (const rows of [2_000, 2_000, 20_000])
    times.push(await timeOf(() => page.evaluate((count) => bench.export(count), rows)))
  console.log(
    `ten times the rows take ${(times[2]! / times[1]!).toFixed(1)} times as long to export`,
  )
}

/** Heap after many charts came and went. */
async function memory(page: Page) {
  const heap = async () => {
    await page.evaluate(() => new Promise((done) => setTimeout(done, 300)))
    return (await metersOf(page)).heap()
  }
  await page.evaluate(() => bench.reopen(100))
  const before = await heap()
  await page.evaluate(() => bench.reopen(1000))
  const after = await heap()
  console.log(
    `heap after 100 charts ${before.toFixed(1)} MB, after 1,000 more ${after.toFixed(1)} MB`,
  )
}

const others: Record<string, (page: Page) => Promise<void>> = {
  '--sharp': compareSharp,
  '--filled': compareFilled,
  '--ranges': compareRanges,
  '--ticks': compareDays,
  '--export': exporting,
  '--heap': memory,
}

await withOwnPage(new URL('chart.html', import.meta.url), async (open) => {
  const page = await open()
  await page.setViewport(VIEWPORT)
  await (others[process.argv[2]!] ?? compareLibraries)(page)
})
