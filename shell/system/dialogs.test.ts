import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, it, onTestFinished, vi } from 'vitest'
import { askForPaths } from './dialogs'

const onLinux = it.runIf(process.platform === 'linux')

/** Puts a script in place of the system's dialog program; answers its folder. */
function replaceDialogs(script: string) {
  const programs = mkdtempSync(join(tmpdir(), 'programs-'))
  onTestFinished(() => rmSync(programs, { recursive: true }))
  writeFileSync(join(programs, 'zenity'), `#!/bin/sh\n${script}`, { mode: 0o755 })
  vi.stubEnv('PATH', programs)
  return programs
}

onLinux('asks by a Chinese title also where no language was chosen', async () => {
  replaceDialogs('case "$LC_ALL" in *UTF-8) echo "$3" ;; *) exit 255 ;; esac')
  for (const name of ['LANG', 'LC_ALL', 'LC_CTYPE']) vi.stubEnv(name, undefined)
  expect(await askForPaths({ type: 'open', title: '选择' }, {})).toEqual(['--title=选择'])
})

onLinux('begins inside a folder, and beside a file that may be missing', async () => {
  const folder = replaceDialogs('echo "$5"')
  const begins = (defaultPath: string) => askForPaths({ type: 'open', defaultPath }, {})
  expect(await begins(folder)).toEqual([`--filename=${folder}/`])
  expect(await begins(join(folder, 'a.xlsx'))).toEqual([`--filename=${folder}/a.xlsx`])
})
