/*
 * Checks on Linux which folder of downloads the module settles on when the file of names gives a
 * path under home, an absolute path, a relative one or none; the last two fall back to Downloads.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeEach, expect, test, vi } from 'vitest'

const home = mkdtempSync(join(tmpdir(), 'home-'))
mkdirSync(join(home, '.config'))
afterAll(() => rmSync(home, { recursive: true }))
// The module settles its folders while it loads, so each case must import it anew.
beforeEach(() => void vi.resetModules())

test.runIf(process.platform === 'linux').each([
  ['XDG_DOWNLOAD_DIR="$HOME/下载"', join(home, '下载')],
  ['XDG_DOWNLOAD_DIR="/data/loads"', '/data/loads'],
  ['XDG_DOWNLOAD_DIR="nowhere"', join(home, 'Downloads')],
  ['', join(home, 'Downloads')],
])('finds the folder of downloads named by %s', async (line, folder) => {
  vi.stubEnv('HOME', home)
  vi.stubEnv('XDG_CONFIG_HOME', undefined)
  writeFileSync(join(home, '.config/user-dirs.dirs'), `# names\n${line}\n`)
  expect((await import('./folders')).downloadsFolder).toBe(folder)
})
