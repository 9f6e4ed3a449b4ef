import { afterAll, vi } from 'vitest'

type Begin = (...args: unknown[]) => NodeJS.Timeout

const { clearTimeout } = globalThis
const timers: NodeJS.Timeout[] = []

for (const name of ['setTimeout', 'setInterval'] as const) {
  const begin = globalThis[name] as Begin
  const noted: Begin = (...args) => {
    const timer = begin(...args)
    timers.push(timer)
    return timer
  }
  Object.assign(globalThis, { [name]: noted })
}

// As a browser ends a page's timers with it: what a test has begun would fail when its file is over, and its page gone.
afterAll(async () => {
  await vi.dynamicImportSettled()
  timers.forEach(clearTimeout)
})
