import type { Zuf } from '@/contract/zuf'

/** The main-process services and the page's own channel: there before any code of a page runs. */
export const zuf = (globalThis as unknown as { zuf: Zuf }).zuf
