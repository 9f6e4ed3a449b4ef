import { log } from '@/app_shell/utils/log'

/** The first attempts after a loss come soon, the others less often. */
const QUICK_ATTEMPTS = 3
const QUICK_DELAY = 5_000
const SLOW_DELAY = 15_000

/** When a lost connection is tried again. */
export function createReconnects(connect: () => unknown) {
  let quickAttempts = 0
  let timer: ReturnType<typeof setTimeout> | undefined

  return {
    /** Plans the next attempt, in place of one that is due. */
    later() {
      clearTimeout(timer)
      const isQuick = quickAttempts < QUICK_ATTEMPTS
      timer = setTimeout(
        () => {
          log(isQuick ? `第${quickAttempts++}次重连` : '轮询重连')
          connect()
        },
        isQuick ? QUICK_DELAY : SLOW_DELAY,
      )
    },
    cancel: () => clearTimeout(timer),
    /** The next loss gets quick attempts again. */
    succeeded: () => void (quickAttempts = 0),
  }
}
