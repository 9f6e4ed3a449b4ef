/**
 * npm run shots -- 10200 10303 MBQ1000200: signs in against the local back end, opens each function and writes a
 * picture of it to test/pictures. `--blue` takes the other skin, `--size=1920x1080` another window, and
 * `--user=13800000002` another account. `--docs` writes the small pictures of the README instead.
 */
import { parseArgs } from 'node:util'
import type { ElementHandle, Page } from 'puppeteer-core'
import { startTerminal } from '../test/support/terminal'
import { inspect } from '../test/tour/inspect'

const { values, positionals: codes } = parseArgs({
  allowPositionals: true,
  options: {
    blue: { type: 'boolean' },
    docs: { type: 'boolean' },
    size: { type: 'string', default: '1366x728' },
    user: { type: 'string', default: '13800000001' },
  },
})

/** In ms: a view that still lacks something then waits for its user. */
const PATIENCE = 10_000

/** Waits until a view has all its figures. Its panels ask one after another: the list, its selection, the chart of that. */
async function fill(view: ElementHandle<Element>, page: Page) {
  const end = Date.now() + PATIENCE
  do await page.waitForNetworkIdle({ idleTime: 300 })
  while ((await view.evaluate(inspect, [])).faults.length && Date.now() < end)
}

const terminal = await startTerminal()
try {
  const main = await terminal.signIn({ loginName: values.user })
  // tsx wraps the functions that go to the page in a helper of its own.
  await main.evaluate('globalThis.__name = (named) => named')
  const [width, height] = values.size.split('x').map(Number)
  await main.setViewport({ width: width!, height: height! })
  await main.waitForSelector('[role=tabpanel]', { visible: true })
  if (values.blue)
    await main.evaluate(() =>
      zuf.api.platform.publish('ChangeSkin', { target: 'blue', windowId: zuf.id }),
    )

  for (const code of codes) {
    const view = await terminal.openView(code).catch(() => console.log(`${code} opens no tab`))
    if (view) await fill(view, main)
    if (values.docs) await main.screenshot({ path: `docs/${code}.webp`, quality: 80 })
    else console.log(await terminal.picture(values.blue ? `${code}-blue` : code, main))
    // There is room for thirty tabs.
    await main.evaluate(() =>
      zuf.api.platform.publish('vyr/main/tab/closeActive', { windowId: zuf.id }),
    )
  }
} finally {
  await terminal.stop()
}
