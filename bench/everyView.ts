import { existsSync } from 'node:fs'
import { functionComponentMap } from '@/app_shell/functions/functionComponentMap'
import { startTerminal } from '@/test/support/terminal'
import { inspect } from '@/test/tour/inspect'
import type { Stop } from '@/test/tour/stop'
import { startWalk, tabOf } from '@/test/tour/walk'

/** The settings and About are dialogs, and the last one is a sample. */
const NO_SCREENS = ['2', '10604', '19901']

export const codes = Object.keys(functionComponentMap).filter((code) => !NO_SCREENS.includes(code))

async function stopOf(code: string): Promise<Stop> {
  const file = new URL(`../test/tour/${code}.ts`, import.meta.url)
  return existsSync(file) ? ((await import(file.href)) as { default: Stop }).default : {}
}

/** A terminal whose views are opened and judged as the tour does it. */
export async function walkViews() {
  const terminal = await startTerminal()
  const walk = await startWalk(terminal)
  const { page } = walk
  // tsx wraps the functions that go to the page in a helper of its own.
  await page.evaluate('globalThis.__name = (named) => named')

  const look = async (code: string, mayBeEmpty: Stop['mayBeEmpty']) =>
    page.$eval(
      tabOf(code),
      inspect,
      Object.keys({ ...(await stopOf(code)).mayBeEmpty, ...mayBeEmpty }),
    )

  return {
    ...walk,
    terminal,
    open: async (code: string) => walk.open(code, await stopOf(code)),

    /** Waits until the view in front has all its figures; answers what it still lacks at the end of the patience. */
    async faultsOf(code: string, patience = 20_000, mayBeEmpty?: Stop['mayBeEmpty']) {
      for (const end = Date.now() + patience; ;) {
        const { faults } = await look(code, mayBeEmpty)
        if (!faults.length || Date.now() > end) return faults
        await new Promise((resolve) => setTimeout(resolve, 25))
      }
    },
  }
}
