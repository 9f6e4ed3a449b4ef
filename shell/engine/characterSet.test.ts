/*
 * Checks which choices of language in the environment are left alone and which make LC_ALL come
 * back as C.UTF-8. The faked file system has one language as a folder and two in the archive, so
 * the result doesn't depend on what the machine has.
 */
import { expect, it, vi } from 'vitest'

vi.mock(import('node:fs'), async (load) => ({
  ...(await load()),
  existsSync: (path) => path === '/usr/lib/locale/en_US.utf8',
  openSync: () => 0,
  closeSync: () => undefined,
  readSync: ((_: number, start: Buffer) =>
    start.write('\0zh_CN.utf8\0zh_CN.gb18030\0', 99)) as never,
}))

const { characterSet } = await import('./characterSet')

it.runIf(process.platform === 'linux').each([
  [{ LANG: 'C.UTF-8' }, true],
  [{ LANG: 'zh_CN.UTF-8' }, true],
  [{ LANG: 'en_US.UTF-8', LC_TIME: 'zh_CN.UTF-8', LC_TERMINAL: 'of a remote shell' }, true],
  [{ LANG: 'C', LC_ALL: 'zh_CN.utf8', LC_TIME: 'de_DE.UTF-8' }, true],
  [{}, false],
  [{ LANG: 'zh_CN.GB18030' }, false],
  [{ LANG: 'zh_TW.UTF-8' }, false],
  [{ LANG: 'zh_CN.UTF-8', LC_TIME: 'de_DE.UTF-8' }, false],
  [{ LC_CTYPE: 'UTF-8' }, false],
])('%j keeps its character set: %s', (chosen, isKept) => {
  vi.unstubAllEnvs()
  // The machine's own choices must go first, or they would count beside those of the case.
  for (const name of Object.keys(process.env))
    if (/^LANG$|^LC_/.test(name)) vi.stubEnv(name, undefined)
  for (const [name, value] of Object.entries(chosen)) vi.stubEnv(name, value)
  expect(characterSet()).toEqual(isKept ? {} : { LC_ALL: 'C.UTF-8' })
})
