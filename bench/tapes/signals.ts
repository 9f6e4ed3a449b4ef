/** What 50 signals a second cost the tiled list and a full grid with 30,000 rows loaded, beside 300. */
import { setTimeout as wait } from 'node:timers/promises'
import { inDialog } from '@/test/support/hands'
import { report, startTapeBench } from './tapeHost'

const [SECONDS, PER_SECOND] = [5, 50]

const { terminal, page, busy, closeView } = await startTapeBench()

// No market has so many: they are played into the socket that subscribes them, in the types of the grid's first page.
await page.evaluate(`{
  const send = WebSocket.prototype.send
  let socket, count = 0
  WebSocket.prototype.send = function (text) {
    if (String(text).includes('anomaly_signal_type')) socket = this
    send.call(this, text)
  }
  window.play = () => {
    const type = count++ % 8
    const result = { anomaly_signal_result_key: type, anomaly_signal_result_value: count / 100 }
    const signal = { prod_code: '600000', prod_name: '浦发银行', hq_type_code: 'XSHG.ESA.M', time: 140001,
      anomaly_signal_type: type, anomaly_signal_result_grp: [result] }
    const frame = { funcid: 'anomaly_signal_grp', data: { anomaly_signal_grp: [signal] } }
    socket.dispatchEvent(new MessageEvent('message', { data: JSON.stringify(frame) }))
  }
}`)
await page.setViewport({ width: 1600, height: 900 })

async function costOfSecond(rows: number) {
  await terminal.openView('10107')
  await page.waitForSelector('.signal-list li')
  await wait(1_500)
  await page.evaluate(`for (let i = 0; i < ${rows}; i++) play()`)
  await wait(1_500)
  const before = await busy()
  const changes = await page.evaluate(`new Promise((done) => {
    let changes = 0
    const observer = new MutationObserver(() => changes++)
    observer.observe(document.querySelector('.short-line .lists'), { childList: true, subtree: true })
    const timer = setInterval(play, ${1000 / PER_SECOND})
    setTimeout(() => (clearInterval(timer), observer.disconnect(), done(changes)), ${SECONDS * 1000})
  })`)
  const cost = ((await busy()) - before) / SECONDS
  if (!changes) throw new Error('No signal was shown')
  console.log(`  ${rows} rows: the page changed ${Number(changes) / SECONDS} times a second`)
  await closeView()
  return cost
}

await costOfSecond(300)
report('a second of the tiled list', await costOfSecond(300), await costOfSecond(30_000))

await terminal.openView('10107')
await page.locator('.short-line [aria-label=设置]').click()
const settings = inDialog(page, '短线精灵设置')
await settings.press('展示设置')
await settings.tick('宫格')
await settings.press('确定')
report('a second of the grid', await costOfSecond(300), await costOfSecond(30_000))
process.exit((await terminal.stop()) ?? 0)
