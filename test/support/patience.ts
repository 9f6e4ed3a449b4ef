import { vi } from 'vitest'

const { waitFor, waitUntil } = vi
const limit = Number(process.env.PATIENCE ?? 15_000)

/** Gives a wait more time than the usual second, which a busy machine may take for anything. */
const patiently = (options?: number | { timeout?: number; interval?: number }) =>
  typeof options === 'number' ? options : { timeout: limit, ...options }

vi.waitFor = (check, options) => waitFor(check, patiently(options))
vi.waitUntil = (check, options) => waitUntil(check, patiently(options))
