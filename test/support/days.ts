import type { Terminal } from './terminal'

/** Moves the market's clock to a time of any day; answers when the main window has heard that Shanghai begins it. */
export async function goToDay(terminal: Terminal, time: string) {
  const { now } = await terminal.control<{ now: string }>('clock')
  const isSameDay = time.startsWith(now.slice(0, 10).replaceAll('-', ''))
  const page = await terminal.page('index')
  const heard = await page.evaluateHandle(() => ({
    reset: new Promise<void>((resolve) =>
      zuf.channel.subscribe('quote/marketReset', (all) => void (all.includes('XSHG') && resolve())),
    ),
  }))
  await terminal.control('clock', { time, speed: '1' })
  if (!isSameDay) await heard.evaluate(({ reset }) => reset)
}
