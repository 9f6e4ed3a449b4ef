/*
 * Sets TMPDIR to real and missing paths below one scratch folder and checks, on Linux alone, when
 * temporaryFolder() overrides it.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { afterAll, expect, it, vi } from 'vitest'
import { temporaryFolder } from './temporaryFolder'

const folder = mkdtempSync('/tmp/own-')
const [short, long, file] = ['short', 'long'.padEnd(60, '-'), 'file'].map((name) =>
  join(folder, name),
)
mkdirSync(short!)
mkdirSync(long!)
writeFileSync(file!, '')
afterAll(() => rmSync(folder, { recursive: true }))

it.runIf(process.platform === 'linux').each([
  ['one that is there', short, true],
  ['one that is missing', join(folder, 'missing'), false],
  ['one that is none', file, false],
  ['one with a long name', long, false],
  ['none', undefined, true],
])(
  'the engine keeps its temporary files where it is told to, given %s: %3$s',
  (_, chosen, isKept) => {
    vi.stubEnv('TMPDIR', chosen)
    // A rejected folder gives a key whose value is undefined, so `in` is needed to tell it from
    // the empty answer.
    expect('TMPDIR' in temporaryFolder()).toBe(!isKept)
  },
)
