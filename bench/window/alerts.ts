// What a strike costs a user who has 500 alerts, each on a share of its own: loads and subscription frames.
import { setTimeout as pause } from 'node:timers/promises'
import type { LoggedCall } from '@/backend/control/trouble'
import { alertFamily } from '@/backend/quote/extras/alerts'
import { TerminalClient } from '@/backend/testing/client'
import { getreasonOptsList } from '@/dictionaries/alerts/categories'
import { Notify } from '@/dictionaries/alerts/conditions'
import { buildRecord } from '@/dictionaries/alerts/records'
import { keyOf } from '@/dictionaries/identity/securities'
import { startTerminal } from '@/test/support/terminal'
import { report } from '../ratios'

const STRIKES = 5
const NEVER_REACHED = 5000

const terminal = await startTerminal()
try {
  await terminal.control('clock', { time: '20261225103000', speed: '0' })
  const page = await terminal.signIn()
  await page.waitForFunction(() => zuf.api.fin.cache.getProductList(['XSHG.ESA.M']).length)
  const shares = await page.evaluate(() =>
    zuf.api.fin.cache.getProductList(['XSHG.ESA.M']).slice(0, 500),
  )

  // The client shares the terminal's own sign-in: another one would force it out.
  const { mainSite } = await page.evaluate(() => zuf.api.user.getNetwork())
  const client = new TerminalClient(`http://127.0.0.1:${mainSite['@Port']}`)
  await client.loadServers()
  client.login = JSON.parse((await page.evaluate(() => zuf.api.user.userInfo()))!)
  const terms = { notices: [Notify.PopUp], end_time: '2999-01-01' }
  for (const share of shares) {
    const record = buildRecord(share, getreasonOptsList()[0]!, String(NEVER_REACHED), terms)
    const value = Buffer.from(JSON.stringify(record)).toString('base64')
    await client.record({ pid: alertFamily, type: 42, state: 1, value })
  }
  await page.evaluate(() => zuf.channel.publish('openWarning', { type: 1 }))
  await page.waitForSelector(`.alerts tbody tr:nth-child(${shares.length})`)
  await pause(2000)

  let frames = 0
  const session = await page.createCDPSession()
  await session.send('Network.enable')
  session.on('Network.webSocketFrameSent', ({ response }) => {
    if (response.payloadData.includes('en_prod_code')) frames++
  })
  await terminal.control('log', { clear: '1' })
  for (const [i, share] of shares.slice(0, STRIKES).entries()) {
    await terminal.control('price', { code: keyOf(share), price: String(NEVER_REACHED) })
    await page.waitForSelector(`[aria-label=预警结果] tbody tr:nth-child(${i + 1})`)
  }
  // Codes are given back a second late.
  await pause(2000)

  const calls = await terminal.control<LoggedCall[]>('log')
  const lists = calls.filter(({ params }) => params.pid === alertFamily).length
  const results = calls.filter(({ path }) => path.endsWith('qsp_alert_query')).length
  const among = `among ${shares.length} alerts`
  report('loads of the alerts a strike', lists / STRIKES, 1, among)
  report('loads of the results a strike', results / STRIKES, 1, among)
  report('subscription frames a strike', frames / STRIKES, 0, among)
} finally {
  await terminal.stop()
}
process.exit()
