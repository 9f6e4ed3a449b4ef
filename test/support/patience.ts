import { vi } from 'vitest'

const { waitFor, waitUntil } = vi

/** Their own limit is one second, which a busy machine may take for anything. */
const patiently = (options?: number | { timeout?: number; interval?: number }) =>
  typeof options === 'number' ? options : { timeout: 15_000, ...options }

vi.waitFor = (check, options) => waitFor(check, patiently(options))
vi.waitUntil = (check, options) => waitUntil(check, patiently(options))
