/*
 * Runs the command-line program in child processes, inside a temporary home, and checks how it
 * starts, shares and replaces the daemon that launches applications. The runtime installed here is
 * a shell script that prints its parent's process id, so an application's log tells which daemon
 * started it. Home, socket and logs are shared and the logs keep growing, so the tests depend on
 * their order: expected counts include what earlier tests left behind.
 */
import { execFile, execFileSync } from 'node:child_process'
import { once } from 'node:events'
import {
  chmodSync,
  existsSync,
  mkdirSync,
  mkdtempSync,
  readFileSync,
  rmSync,
  statSync,
  writeFileSync,
} from 'node:fs'
import { connect } from 'node:net'
import { tmpdir } from 'node:os'
import { dirname, join, resolve } from 'node:path'
import { promisify } from 'node:util'
import { afterAll, expect, it } from 'vitest'

const home = mkdtempSync(join(tmpdir(), 'launcher-'))
const installed = join(home, 'elsewhere')
const socket = join(home, 'zufsocket')
const env = {
  PATH: process.env.PATH,
  HOME: home,
  TMPDIR: home,
  DEVUZUD_USER_DATA: join(home, 'shared'),
}

function put(path: string, text: string) {
  mkdirSync(dirname(path), { recursive: true })
  writeFileSync(path, text, { mode: 0o755 })
}

/**
 * `version` is that of the runtime. The application's own is 2.0, which comes back as `[2.0]` in
 * its log lines.
 */
function addApplication(folder: string, name: string, version = '9.9.9') {
  const config = { name, version: '2.0', runtime: { version } }
  put(join(home, folder, 'config.js'), `module.exports = ${JSON.stringify(config)}`)
}

/**
 * The program's path is resolved here, since the child works in `home`. A non-zero exit rejects
 * the promise.
 */
const run = (program: string, ...words: string[]) =>
  promisify(execFile)(process.execPath, [resolve(program), ...words], { env, cwd: home })
const cli = (...words: string[]) => run('.cache/programs/cli.js', ...words)

/**
 * A log that does not exist yet reads as empty, so polling can begin before the first line is
 * written.
 */
function logOf(name: string) {
  const path = join(installed, 'logs', `${name}.log`)
  return existsSync(path) ? readFileSync(path, 'utf8') : ''
}

/** The runtime of these tests says who has started it. */
const starters = () =>
  [...logOf('app-first').matchAll(/started by (\d+)/g)].map(([, id]) => Number(id))

/**
 * `pgrep` exits with an error when nothing matches, which makes `execFileSync` throw: that is the
 * empty list.
 */
function childrenOf(id: number) {
  try {
    return execFileSync('pgrep', ['-P', String(id)], { encoding: 'utf8' })
      .trim()
      .split('\n')
      .map(Number)
  } catch {
    return []
  }
}

function endDaemon(signal: NodeJS.Signals) {
  const daemon = starters().at(-1)
  // The applications end with the daemon: they are of its process group.
  if (daemon) process.kill(-daemon, signal)
}

put(join(home, '.zuf/config.json'), JSON.stringify({ runtime: installed }))
// The line on stderr is there to be found again as an `[error]` entry.
put(
  join(installed, 'runtime/9.9.9/zuf'),
  '#!/bin/sh\necho "$@ started by $PPID"\necho trouble >&2\n',
)
addApplication('first', 'first')

afterAll(() => {
  endDaemon('SIGKILL')
  rmSync(home, { recursive: true, force: true, maxRetries: 10 })
})

it('leaves one daemon behind, which serves the next client too', async () => {
  expect((await cli('--launch', 'first')).stdout).toMatch(
    /无法连接[^]*subprocess: .*opened server on/,
  )
  expect((await cli('--launch', './first')).stdout).toContain('RVM socket 链接成功')

  // Two launches give two lines, but one distinct parent id: the same daemon served both.
  await expect.poll(starters).toHaveLength(2)
  expect(new Set(starters()).size).toBe(1)
  expect(logOf('app-first')).toContain(
    `] [info] app-first - [2.0]: --application ${home}/first started`,
  )
  await expect.poll(() => logOf('app-first')).toContain('] [error] app-first - [2.0]: trouble\n')
})

it('keeps its socket from a second daemon', async () => {
  // A socket file that was removed and made again would normally show another inode.
  const before = statSync(socket).ino
  expect((await cli('--rvm')).stdout).toContain('listens already')
  expect(statSync(socket).ino).toBe(before)
})

it('goes on after bad requests, and reads one that comes in pieces', async () => {
  for (const bad of ['nonsense', 'null', '{"appId":1}'])
    await once(connect(socket).end(bad).resume(), 'close')

  // The first nine characters are `{"appId":`, so the value is still to come while another
  // client's request is served in between.
  const request = JSON.stringify({ appId: join(home, 'first') })
  const connection = connect(socket)
  connection.write(request.slice(0, 9))
  await cli('--launch', 'nowhere')
  await expect
    .poll(() => logOf('rvm'))
    .toContain(`应用${home}/nowhere不存在，无法启动ZUF应用主进程`)
  connection.end(request.slice(9))

  // Two starts from the first test and this one; the bad requests and `nowhere` add none.
  await expect.poll(starters).toHaveLength(3)
  expect(new Set(starters()).size).toBe(1)
})

// `times` counts the line in the whole log. The third case repeats the message of the second,
// hence 2, and splitting at it gives 3 pieces.
it.each([
  ['missing', '3.0.0', `找不到已经安装的runtime版本:${installed}/runtime/3.0.0/zuf`, 1],
  ['climbing', '../runtime/9.9.9', 'must be texts without separators', 1],
  ['/../climbing', '9.9.9', 'must be texts without separators', 2],
])('starts nothing for the name %s with the runtime %s', async (name, version, line, times) => {
  // The same folder each time: its configuration is read afresh.
  addApplication('other', name, version)
  await cli('--launch', 'other')
  await expect.poll(() => logOf('rvm').split(line)).toHaveLength(times + 1)
  expect(logOf(`app-${name}`)).toBe('')
})

it('trusts no socket that others may use', async () => {
  expect(statSync(socket).mode & 0o077).toBe(0)
  chmodSync(socket, 0o777)
  await expect(cli('--launch', 'first')).rejects.toThrow("is not this user's alone")
  // The tests below need the socket to be accepted again.
  chmodSync(socket, 0o700)
})

// A killed daemon leaves its socket file, where connections are refused; one ended by SIGTERM
// removes it. `daemons` counts distinct ids since the first test.
it.each([
  ['is killed', 'SIGKILL', 'ECONNREFUSED', 2],
  ['is ended, and takes its socket with it', 'SIGTERM', 'ENOENT', 3],
] as const)('has another daemon after one that %s', async (_, signal, found, daemons) => {
  endDaemon(signal)
  await expect
    .poll(() => once(connect(socket).end().resume(), 'close').catch(({ code }) => code))
    .toBe(found)
  await cli('--launch', 'first')
  await expect.poll(() => new Set(starters()).size).toBe(daemons)
})

it('fails when its daemon ends at the start', async () => {
  // A temporary folder without a socket forces a new daemon. The imported module exits only in a
  // process that has `--rvm` among its arguments, so the client itself lives on to report code 3.
  const empty = mkdtempSync(join(home, 'tmp-'))
  const dies = 'data:text/javascript,if (process.argv.includes("--rvm")) process.exit(3)'
  const words = ['--import', dies, resolve('.cache/programs/cli.js'), '--launch', 'first']
  await expect(
    promisify(execFile)(process.execPath, words, { env: { ...env, TMPDIR: empty } }),
  ).rejects.toThrow('The daemon ended with exit code 3')
})

it('starts the sample on the installed runtime, with user data of its own', async () => {
  await run('scripts/variant.mjs', 'launcher')
  await expect.poll(() => logOf('app-applet-sample'), { timeout: 60_000 }).toContain('已启动')
  expect(existsSync(join(home, '.config/zuf-applications/applet-sample/engine'))).toBe(true)
  expect(existsSync(env.DEVUZUD_USER_DATA)).toBe(false)

  const daemon = starters().at(-1)!
  // Only the applications are ended here; the daemon is left to `afterAll`.
  for (const application of childrenOf(daemon)) process.kill(application)
  await expect.poll(() => childrenOf(daemon)).toEqual([])
})
