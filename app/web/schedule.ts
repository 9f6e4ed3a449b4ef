import { createScheduler } from '../bootstrap/channel'

/** The build puts it in the place of `setImmediate`. A timer would crawl while the page is in the background. */
export const schedule = createScheduler()
