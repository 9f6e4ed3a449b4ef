/**
 * npm run shots -- 10200 10303 MBQ1000200: signs in against the local back end, opens each function and writes a
 * picture of it to test/pictures. `--blue` takes the other skin, `--size=1920x1080` another window, and
 * `--user=13800000002` another account. `--docs` writes the small pictures of the README instead.
 */
import { parseArgs } from 'node:util'
import { startTerminal } from '../test/support/terminal'

const { values, positionals: codes } = parseArgs({
  allowPositionals: true,
  options: {
    blue: { type: 'boolean' },
    docs: { type: 'boolean' },
    size: { type: 'string', default: '1366x728' },
    user: { type: 'string', default: '13800000001' },
  },
})

/** Charts and boards have their first quotes by then. */
const DRAWING_TIME = 3_000

const pause = (time: number) => new Promise((resolve) => setTimeout(resolve, time))

const terminal = await startTerminal()
try {
  const main = await terminal.signIn({ loginName: values.user })
  const [width, height] = values.size.split('x').map(Number)
  await main.setViewport({ width: width!, height: height! })
  await main.waitForSelector('[role=tabpanel]', { visible: true })
  if (values.blue)
    await main.evaluate(() =>
      zuf.api.platform.publish('ChangeSkin', { target: 'blue', windowId: zuf.id }),
    )

  for (const code of codes) {
    await terminal.openView(code).catch(() => console.log(`${code} opens no tab`))
    await pause(DRAWING_TIME)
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
