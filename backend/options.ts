export interface BackendOptions {
  /** 0 takes a free one. */
  port?: number
  /** Where terminals find it when something stands before it, such as "https://terminal.example". */
  address?: string
  /** Beijing time "HH:MM" at the start. Without it, the date and the speed, the market finds the real time by itself. */
  clock?: string
  /** The date of the start, YYYYMMDD; without it that of the latest trading day that has opened. */
  date?: number
  /** Market seconds that pass in a second. */
  speed?: number
  /** How many A shares there are. */
  securities?: number
  /** Two markets of one seed are the same market. */
  seed?: number
  /** The file of user records and sign-ins; without it they live in memory. */
  storage?: string
  /** Seconds that an access token lasts. */
  tokenLifetime?: number
  /** "optional": a signed call may bring its token alone, as those of native quotes do. */
  signature?: string
}

/** Reads "--port 8080 --clock 10:30 …"; a name that is none of the options is an error. */
export function parseOptions(words: string[]): { options: BackendOptions; json: boolean } {
  const options: Record<string, string | number> = {}
  let json = false
  for (let i = 0; i < words.length; i++) {
    const name = words[i]!.replace(/^--/, '')
    if (name === 'json') {
      json = true
      continue
    }
    const value = words[++i]
    if (!optionKinds[name as keyof BackendOptions] || value === undefined) {
      throw new Error(`unknown option ${words[i - 1]}; known: ${usage}`)
    }
    options[name] = readValue(name as keyof BackendOptions, value)
  }
  return { options, json }
}

/** What holds for every back end of a run unless it is told otherwise, in the same words. Tests stand theirs at one moment. */
export const usualOptions = (): BackendOptions =>
  parseOptions(process.env.DEVUZUD_BACKEND_DEFAULTS?.split(' ') ?? []).options

const optionKinds: Record<keyof BackendOptions, 'number' | 'text'> = {
  port: 'number',
  address: 'text',
  clock: 'text',
  date: 'number',
  speed: 'number',
  securities: 'number',
  seed: 'number',
  storage: 'text',
  tokenLifetime: 'number',
  signature: 'text',
}

const usage = [...Object.keys(optionKinds), 'json'].map((name) => `--${name}`).join(' ')

function readValue(name: keyof BackendOptions, value: string) {
  if (name === 'clock') return readClock(value)
  if (optionKinds[name] === 'text') return value
  const number = Number(value)
  if (!Number.isFinite(number)) throw new Error(`--${name} takes a number, not ${value}`)
  return number
}

/** "0930" is as good as "09:30"; a time that no day has would move the market by weeks. */
function readClock(value: string) {
  const [, hours, minutes] = /^([01]?\d|2[0-3]):?([0-5]\d)$/.exec(value) ?? []
  if (!hours) throw new Error(`--clock takes a time as 09:30, not ${value}`)
  return `${hours}:${minutes}`
}
