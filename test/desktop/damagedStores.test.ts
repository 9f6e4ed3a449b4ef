/*
 * Checks that the terminal starts, signs in and stops properly when its stored files hold values
 * of the wrong shape. One ordinary run creates the files; each case then overwrites them and
 * starts again on the same home.
 */
import { readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { afterEach, beforeAll, expect, it } from 'vitest'
import { startTerminal, type Terminal } from '../support/terminal'

type Values = Record<string, unknown>

let terminal: Terminal
let data: string
beforeAll(async () => {
  terminal = await startTerminal()
  data = join(terminal.home, 'data')
  await terminal.signIn()
  // The files are altered only while no terminal is running.
  await terminal.stop()
})
// Also ends a run whose test broke off midway; after a test that passed it is a second stop.
afterEach(() => terminal.stop())

const read = (file: string) => JSON.parse(readFileSync(file, 'utf8')) as Values
const write = (file: string, value: unknown) => writeFileSync(file, JSON.stringify(value))
/**
 * Keeps the names and replaces the values: with null, {a: 1, b: 2} becomes {a: null, b: null}.
 */
const fill = (values: Values, value: unknown) =>
  Object.fromEntries(Object.keys(values).map((name) => [name, value]))

/** Puts one value in place of all that the last run has left. */
function damage(value: unknown) {
  const text = JSON.stringify(value)
  const [user] = readdirSync(data).filter((name) => /^\d+$/.test(name))
  const [logRecord] = readdirSync(join(data, 'logs')).filter((name) => name.endsWith('audit.json'))
  const application = join(data, 'storage.json')
  // allStorage is JSON text inside a JSON file, so it is parsed and written in two layers.
  const { allStorage, ...others } = read(application)
  const page = fill(JSON.parse(allStorage as string) as Values, value)

  // The network entry comes after the filled ones and replaces its own, so that the damage sits
  // one level deeper.
  write(application, {
    ...fill(others, text),
    'system.network': JSON.stringify({ proxy: value, mainSite: value }),
    allStorage: JSON.stringify(page),
  })
  write(join(data, user!, 'storage.json'), {
    'keyboard.data': text,
    pictureInfo: text,
    'system.setting': JSON.stringify({ appearance: value, basic: value, business: value }),
  })
  // These two files hold the value directly, not as text.
  write(join(data, 'logs', logRecord!), value)
  write(join(data, 'engine/first-window.json'), value)
}

/**
 * Joins the logs of all runs so far, the undamaged one included.
 */
const logged = () =>
  readdirSync(join(data, 'logs'))
    .filter((name) => name.endsWith('.log'))
    .map((name) => readFileSync(join(data, 'logs', name), 'utf8'))
    .join('')

// Each row is a list of arguments, so [[null]] passes the list [null] and [null] passes null
// itself.
it.each([[null], [[null]], [{ serverlist: [null], proxy: {} }], [5]])(
  'starts and signs in where every stored value is %j',
  async (value) => {
    damage(value)
    terminal = await startTerminal({ home: terminal.home })
    const main = await terminal.signIn()
    await main.waitForSelector('[data-code="10000"]', { visible: true })
    expect(await terminal.stop()).toBe(0)
    expect(logged()).not.toContain('TypeError')
  },
)
