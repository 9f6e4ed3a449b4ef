import { setTimeout as wait } from 'node:timers/promises'
import { type Call, type Params, text } from '../http/call'
import { Streamed } from '../http/routes'
import { noAnswer, type Interference } from '../http/server'

export interface Trouble {
  /** The beginning of the paths that it hits. */
  path: string
  /**
   * What is "held" waits to be released, and "odd" answers something else. The others are for files: "cut" breaks off
   * half-way, "halted" waits there to be released, and "noRange" sends the whole whatever was asked.
   */
  kind: 'fail' | 'odd' | 'silence' | 'late' | 'held' | 'cut' | 'halted' | 'noRange'
  /** Of the user records only this operation, by its number. */
  type?: string
  /** For what is odd. */
  reply?: unknown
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

/** Has something happen to a file when its first half is out. */
function interruptHalfWay(reply: unknown, interrupt: () => Promise<void>) {
  if (!(reply instanceof Streamed)) return reply
  const { status, headers, body } = reply
  async function* halves() {
    let left = Math.floor(Number(headers['Content-Length']) / 2)
    for await (const chunk of body) {
      if (left < 0 || left >= chunk.length) yield chunk
      else {
        yield chunk.subarray(0, left)
        await interrupt()
        yield chunk.subarray(left)
      }
      left -= chunk.length
    }
  }
  return new Streamed(status, headers, halves())
}

async function breakOff() {
  await wait(0) // What was written leaves first.
  throw new Error('cut')
}

/** Lets calls go wrong on demand, and remembers which ones came. */
export function createTroubles() {
  const troubles: Trouble[] = []
  const log: LoggedCall[] = []
  const held: (() => void)[] = []
  const hold = () => new Promise<void>((goOn) => held.push(goOn))

  const interruptions: Partial<Record<Trouble['kind'], () => Promise<void>>> = {
    cut: breakOff,
    halted: hold,
  }

  function take({ path, params }: Call): Trouble | undefined {
    const index = troubles.findIndex(
      (one) => path.startsWith(one.path) && (!one.type || one.type === text(params, 'type')),
    )
    const trouble = troubles[index]
    if (trouble?.times !== undefined && --trouble.times <= 0) troubles.splice(index, 1)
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
    const trouble = troubles.length && call.method !== 'HEAD' ? take(call) : undefined
    // Nobody reads the body of a file or a page for a refusal.
    if (trouble?.kind === 'fail')
      return /^\/(files|web)\//.test(call.path) ? new Streamed(500) : failure
    if (trouble?.kind === 'odd') return trouble.reply
    if (trouble?.kind === 'silence') return noAnswer
    if (trouble?.kind === 'late') await wait(trouble.delay ?? 3000)
    if (trouble?.kind === 'held') await hold()
    if (trouble?.kind === 'noRange') delete call.headers.range
    const interrupt = trouble && interruptions[trouble.kind]
    return interrupt ? interruptHalfWay(await answer(), interrupt) : answer()
  }

  function release() {
    const waiting = held.splice(0)
    for (const goOn of waiting) goOn()
    return waiting.length
  }

  return { interfere, troubles, log, release }
}
