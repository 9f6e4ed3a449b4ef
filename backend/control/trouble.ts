import { setTimeout as wait } from 'node:timers/promises'
import type { Call, Params } from '../http/call'
import { Streamed } from '../http/routes'
import { noAnswer, type Interference } from '../http/server'

export interface Trouble {
  /** The beginning of the paths that it hits. */
  path: string
  /**
   * What is "held" waits to be released. "cut" and "noRange" are for files: one breaks off half-way, the other sends
   * the whole whatever was asked.
   */
  kind: 'fail' | 'silence' | 'late' | 'held' | 'cut' | 'noRange'
  /** Milliseconds, for what comes late. */
  delay?: number
  /** How many calls it hits; without a number all of them. */
  times?: number
}

export interface LoggedCall {
  /** Milliseconds since 1970. */
  time: number
  method: string
  path: string
  params: Params
}

const longestLog = 5000

/** Never kept, not even here. */
const secrets = ['user_token', 'app_key', 'password', 'newPassword', 'refreshToken', 'checkCode']

function withoutSecrets(params: Params): Params {
  return Object.fromEntries(Object.entries(params).filter(([name]) => !secrets.includes(name)))
}

const failure = { status: 500, code: 500, error_code: 1, error_info: 'failed', message: '服务异常' }

function cutHalfWay(reply: unknown) {
  if (!(reply instanceof Streamed)) return reply
  const { status, headers, body } = reply
  async function* firstHalf() {
    let left = Math.floor(Number(headers['Content-Length']) / 2)
    for await (const chunk of body) {
      yield chunk.subarray(0, left)
      if ((left -= chunk.length) <= 0) break
    }
    await wait(0) // What was written leaves first.
    throw new Error('cut')
  }
  return new Streamed(status, headers, firstHalf())
}

/** Lets calls go wrong on demand, and remembers which ones came. */
export function createTroubles() {
  const troubles: Trouble[] = []
  const log: LoggedCall[] = []
  const held: (() => void)[] = []

  function take(path: string): Trouble | undefined {
    const place = troubles.findIndex((one) => path.startsWith(one.path))
    const trouble = troubles[place]
    if (trouble?.times !== undefined && --trouble.times <= 0) troubles.splice(place, 1)
    return trouble
  }

  function remember({ method, path, params }: Call) {
    log.push({ time: Date.now(), method, path, params: withoutSecrets(params) })
    if (log.length > longestLog) log.splice(0, longestLog / 2)
  }

  const interfere: Interference = async (call, answer) => {
    if (call.path.startsWith('/control/')) return answer()
    remember(call)
    // A question for a file's size does not use up the trouble that was meant for the file.
    const trouble = troubles.length && call.method !== 'HEAD' ? take(call.path) : undefined
    // Nobody reads the body of a file or a page for a refusal.
    if (trouble?.kind === 'fail')
      return /^\/(files|web)\//.test(call.path) ? new Streamed(500) : failure
    if (trouble?.kind === 'silence') return noAnswer
    if (trouble?.kind === 'late') await wait(trouble.delay ?? 3000)
    if (trouble?.kind === 'held') await new Promise<void>((goOn) => held.push(goOn))
    if (trouble?.kind === 'noRange') delete call.headers.range
    return trouble?.kind === 'cut' ? cutHalfWay(await answer()) : answer()
  }

  function release() {
    const waiting = held.splice(0)
    for (const goOn of waiting) goOn()
    return waiting.length
  }

  return { interfere, troubles, log, release }
}
