import { existsSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { delimiter, join } from 'node:path'
import { afterAll, expect, test, vi } from 'vitest'
import { showItemInFolder } from './open'

const folder = mkdtempSync(join(tmpdir(), 'programs-'))
const told = join(folder, 'told')
vi.stubEnv('PATH', folder + delimiter + process.env.PATH)
afterAll(() => rmSync(folder, { recursive: true }))

/** A program of the system that only tells how it was called. */
const install = (name: string, code = 0) =>
  writeFileSync(join(folder, name), `#!/bin/sh\necho "${name} $*" >> ${told}\nexit ${code}\n`, {
    mode: 0o755,
  })

test.runIf(process.platform === 'linux').each([
  ['marks a file', 0, /^dbus-send .*ShowItems array:string:file:\/\/\/d\/a%2Cb.xlsx string:\n$/],
  ['opens the folder where no file manager answers', 1, /\nxdg-open file:\/\/\/d\n$/],
])('%s', async (_, code, calls) => {
  rmSync(told, { force: true })
  install('dbus-send', code)
  install('xdg-open')
  showItemInFolder('/d/a,b.xlsx')
  await vi.waitFor(() => expect(existsSync(told) && readFileSync(told, 'utf8')).toMatch(calls))
})
