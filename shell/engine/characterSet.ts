import { closeSync, existsSync, openSync, readSync } from 'node:fs'

const { env, platform } = process

/** Where a system keeps its languages: each in a folder, or all in one file that begins with their names. */
const LANGUAGES = '/usr/lib/locale'
const LENGTH_OF_NAMES = 2 ** 16

function readNames() {
  const start = Buffer.alloc(LENGTH_OF_NAMES)
  try {
    const file = openSync(`${LANGUAGES}/locale-archive`, 'r')
    readSync(file, start)
    closeSync(file)
  } catch {
    // A system with few languages has no such file.
  }
  return start.toString('latin1')
}

/** "zh_CN.UTF-8" is kept as "zh_CN.utf8". */
const keptAs = (name: string) =>
  name.replace(/\.[^@]+/, (set) => `.${set.toLowerCase().replace(/[^a-z\d]/g, '')}`)

const isInstalled = (name: string) =>
  /^(C|POSIX)\b/.test(name) ||
  existsSync(`${LANGUAGES}/${keptAs(name)}`) ||
  readNames().includes(`\0${keptAs(name)}\0`)

/** Remote shells bring others that begin alike and choose nothing. */
const CHOICES =
  /^(LANG|LC_(ADDRESS|COLLATE|CTYPE|IDENTIFICATION|MEASUREMENT|MESSAGES|MONETARY|NAME|NUMERIC|PAPER|TELEPHONE|TIME))$/

/** Every language that was chosen, for whatever purpose. */
const chosenNames = () =>
  env.LC_ALL
    ? [env.LC_ALL]
    : Object.keys(env).flatMap((key) => (CHOICES.test(key) && env[key]) || [])

/**
 * Chooses UTF-8 where the engine would have another character set: it gives up Chinese names of files then, and opens no
 * second window from a profile below such a folder. One chosen language that was never installed makes all choices void.
 * Otherwise they stay, as programs that help to type Chinese go by them.
 */
export function characterSet(): Record<string, string> {
  const isRight =
    /utf-?8/i.test(env.LC_ALL || env.LC_CTYPE || env.LANG || '') && chosenNames().every(isInstalled)
  return platform !== 'linux' || isRight ? {} : { LC_ALL: 'C.UTF-8' }
}
