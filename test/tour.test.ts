import { availableParallelism } from 'node:os'
import { afterAll, beforeAll, describe, expect, it } from 'vitest'
import { functionComponentMap } from '@/app_shell/functions/functionComponentMap'
import { viewOf } from '@/views/registry'
import { startTerminal, type Terminal } from './support/terminal'
import { startTour } from './tour/guide'
import type { OpenedView, Stop } from './tour/stop'

/** Opens, hides, shows and closes every view that there is, and tries its boards' tabs. A new one is covered by existing. */

const codes = Object.keys(functionComponentMap).filter(viewOf)
const stops = import.meta.glob<Stop>('./tour/[0-9]*.ts', { eager: true, import: 'default' })

/** A visit is mostly waiting, so terminals share the views. One starts only if a test of its own is run. */
const VIEWS_A_TERMINAL = 20
const terminals = Math.ceil(codes.length / VIEWS_A_TERMINAL)
const routes = Array.from({ length: terminals }, (_, own) => ({
  route: codes.filter((_, index) => index % terminals === own),
}))
/** Terminals run side by side, unless they would only take the time from one another. */
const sideBySide = { concurrent: availableParallelism() >= 4 }
const inTurn = { concurrent: false }

type Visit = Awaited<ReturnType<typeof startTour>>

const WHOLE_LINE = 600_000
let lastInLine = Promise.resolve()

/** Gives the suite a terminal. They start one after the other: no time of theirs is busier. */
function useGuide(): Visit {
  let terminal: Terminal
  let visit: Visit
  async function start() {
    terminal = await startTerminal()
    visit = await startTour(terminal)
  }
  beforeAll(async () => {
    const started = lastInLine.then(start)
    lastInLine = started.catch(() => undefined)
    await started
  }, WHOLE_LINE)
  afterAll(() => terminal.stop())
  return (...stop) => visit(...stop)
}

describe.each(routes)('route %$', sideBySide, ({ route }) => {
  const visit = useGuide()
  it.each(route)('the view %s is full, quiet when hidden and without errors', inTurn, (code) =>
    visit(code, stops[`./tour/${code}.ts`]),
  )
})

describe('a view that is broken on purpose', sideBySide, () => {
  const visit = useGuide()
  const SOUND = '10216'
  /** What never comes right is waited for this long. */
  const PATIENCE = 6_000

  /** Waits for the chart, which comes last, and then does the damage. */
  const afterLoading = (damage: (opened: OpenedView) => Promise<unknown>): Stop => ({
    async fill(opened) {
      await opened.page.waitForSelector(
        `${opened.view} .chart-title :is(.increase, .decrease, .flat)`,
      )
      await damage(opened)
    },
  })

  const addPanel =
    (html: string) =>
    ({ page, view }: OpenedView) =>
      page.$eval(
        view,
        (tab, panel) => tab.insertAdjacentHTML('beforeend', panel),
        `<section aria-label="坏">${html}</section>`,
      )

  it('fails for each kind of panel without figures, unless it is excused', inTurn, async () => {
    const broken = afterLoading(
      addPanel(`
        <table><tr><th></th><th>代码</th><th>现价</th></tr><tr><td>1</td><td>600000</td><td>--</td></tr></table>
        <div><canvas height="10"></canvas></div><p data-load-state="failed"></p><p>NaN%</p><p>加载中</p>
        <p class="idle">暂无数据</p>`),
    )
    const stop = { ...broken, mayBeEmpty: { '.idle': 'It is the excused one.' } }
    const faults = [
      'says "NaN%"',
      'says "加载中"',
      'stays failed',
      'a table has no number',
      'a canvas is blank',
    ]
    await expect(visit(SOUND, stop, PATIENCE)).rejects.toThrow(
      [`${SOUND} lacks figures`, ...faults.map((fault) => `坏: ${fault}`)].join('\n'),
    )
  })

  it.each<[string, (opened: OpenedView) => Promise<unknown>, RegExp]>([
    [
      'a rejection that nobody handles',
      ({ page }) => page.evaluate(() => void setTimeout(() => Promise.reject(new Error('lost')))),
      /has errors/,
    ],
    [
      'an error in the log',
      ({ page }) => page.evaluate(() => zuf.api.logger.error('wrong')),
      /has errors/,
    ],
    [
      'a code that is never given back',
      ({ page }) => page.evaluate(() => zuf.api.fin.subscribe({ data: ['601398.XSHG'] }, () => {})),
      /holds codes while it is hidden\n601398/,
    ],
  ])('fails for %s', inTurn, async (_, damage, expected) => {
    await expect(visit(SOUND, afterLoading(damage), PATIENCE)).rejects.toThrow(expected)
  })
})
