// A push on a spread of ten days beside one on a spread of one day: in the page, and in the local back end.
import { setTimeout as wait } from 'node:timers/promises'
import { median } from 'simple-statistics'
import { followSpread } from '@/backend/quote/extras/spreads'
import { stoppedMarket } from '@/backend/testing/market'
import { spreadQuery } from '@/backend/testing/spreads'
import { startTerminal } from '@/test/support/terminal'
import { metersOf } from '../support/meters'

const [ROUNDS, PUSHES] = [3, 40]

async function compare(name: string, perPush: (days: number) => number | Promise<number>) {
  const [one, ten]: [number[], number[]] = [[], []]
  for (let round = 0; round < ROUNDS; round++) {
    one.push(await perPush(1))
    ten.push(await perPush(10))
  }
  const ratio = (median(ten) / median(one)).toFixed(2)
  console.log(`${name}: ${median(one).toFixed(2)} ms a push on one day; on ten ${ratio} times that`)
}

const { source, market } = stoppedMarket({})
await compare('back end', (qsp_period_value) => {
  const spread = followSpread(
    source,
    spreadQuery('AU888.XSGE', '000300.XSHG', { qsp_period_value }),
  )
  spread.whole()
  const before = process.cpuUsage().user
  for (let push = 0; push < PUSHES * 2; push++) {
    market.clock.set(market.clock.now() + 3_000)
    spread.changes()
  }
  return (process.cpuUsage().user - before) / 1000 / (PUSHES * 2)
})

/** What the page last asked, and where. */
declare const asked: { socket: WebSocket; code: string }

const terminal = await startTerminal()
try {
  await terminal.control('clock', { time: '20261225145030', speed: '0' })
  const page = await terminal.signIn()
  await page.evaluate(`{
    const send = WebSocket.prototype.send
    WebSocket.prototype.send = function (text) {
      const code = /(\\d+)\\.XUDQ-RD/.exec(text)?.[1]
      if (code) window.asked = { socket: this, code }
      send.call(this, text)
    }
  }`)
  const view = await terminal.openView('10402')
  const { time: threadTime } = await metersOf(page)
  // The tables of all markets come first.
  await wait(6_000)

  await compare('page', async (days) => {
    for (const button of [
      '[aria-label=更多]',
      `[title="${days > 1 ? `${days}日` : '分时'}"][aria-current]`,
      '.el-button',
    ])
      await (await view.waitForSelector(button))!.click()
    await wait(1_500)
    const before = await threadTime()
    await page.evaluate(async (count) => {
      for (let push = 0; push < count; push++) {
        const trend_grp = [{ date: 20261225, data_timestamp: 1451, qsp_value: -3 - push / 100 }]
        const row = { prod_code: asked.code, hq_type_code: 'XUDQ-RD', trend_grp }
        const frame = {
          funcid: 'qsp_price_diff',
          packet_type: 'push',
          data: { qsp_price_diff: [row] },
        }
        asked.socket.dispatchEvent(new MessageEvent('message', { data: JSON.stringify(frame) }))
        await new Promise((resolve) => setTimeout(resolve, 100))
      }
    }, PUSHES)
    const spent = (await threadTime()) - before
    const shown = await view.$eval('output', ({ textContent }) => Number(textContent))
    if (shown !== -3.39) throw new Error(`The pushes did not arrive: the screen says ${shown}`)
    return spent / PUSHES
  })
} finally {
  await terminal.stop()
}
