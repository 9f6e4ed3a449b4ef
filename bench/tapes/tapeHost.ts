/** A real terminal whose market moves beat by beat, for what a push costs the page's thread. */
import { setTimeout as wait } from 'node:timers/promises'
import { startTerminal } from '@/test/support/terminal'
import { metersOf } from '../support/meters'

const PUSHES = 20

export const report = (name: string, small: number, large: number) =>
  console.log(
    `${name}: ${large.toFixed(1)} ms beside ${small.toFixed(1)} ms, ${(large / small).toFixed(2)}`,
  )

export async function startTapeBench() {
  const terminal = await startTerminal()
  let second = 0
  const nextBeat = () => {
    const time = new Date(Date.UTC(2026, 11, 25, 14, 0, (second += 3))).toISOString()
    return terminal.control('clock', { time: time.replace(/\D/g, '').slice(0, 14), speed: '0' })
  }
  await nextBeat()
  const page = await terminal.signIn()
  await page.setViewport({ width: 1440, height: 860 })
  await page.waitForFunction(() => zuf.api.fin.cache.getProductList(['XSHG']).length)

  const { time: busy } = await metersOf(page)

  /**
   * No day of the market is so long: the answers for codes that hold a text are replaced by ticks of a lot each, at 200
   * prices.
   */
  const serveTicks = (count: number, codes = '') =>
    page.evaluate(`{
      const real = (window.realFetch ??= fetch)
      window.fetch = async (address, options) => {
        const { pathname, searchParams: asked } = new URL(address, location)
        const isServed = pathname.endsWith('/quote/v1/tick') && asked.get('prod_code').includes('${codes}')
        if (!isServed) return real(address, options)
        const day = Array.from({ length: ${count} }, (_, i) =>
          [20261225100000 + Math.floor((i * 60) / ${count}), 8 + (i % 200) / 100, 100, 900, 1, i % 2])
        const [from, size] = [+asked.get('start_pos'), +asked.get('data_count')]
        const rows = asked.get('search_direction') === '2' ? day.slice(from, from + size) : day.slice(-size)
        return Response.json({ data: { tick: { fields: [], [asked.get('prod_code')]: rows } } })
      }
    }`)

  async function costOfBeat() {
    await wait(1_500)
    const before = await busy()
    for (let push = 0; push < PUSHES; push++) {
      await nextBeat()
      await wait(200)
    }
    return ((await busy()) - before) / PUSHES
  }

  const closeView = () =>
    page.evaluate(() => zuf.api.platform.publish('vyr/main/tab/closeActive', { windowId: zuf.id }))

  return { terminal, page, busy, closeView, serveTicks, costOfBeat }
}
