import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, it, vi } from 'vitest'
import { askForPaths } from './dialogs'

it.runIf(process.platform === 'linux')(
  'asks by a Chinese title also where no language was chosen',
  async () => {
    const programs = mkdtempSync(join(tmpdir(), 'programs-'))
    const refusing = `#!/bin/sh
case "$LC_ALL" in *UTF-8) echo "$3" ;; *) exit 255 ;; esac`
    writeFileSync(join(programs, 'zenity'), refusing, { mode: 0o755 })
    vi.stubEnv('PATH', programs)
    for (const name of ['LANG', 'LC_ALL', 'LC_CTYPE']) vi.stubEnv(name, undefined)
    expect(await askForPaths({ type: 'open', title: '选择' }, {})).toEqual(['--title=选择'])
    rmSync(programs, { recursive: true })
  },
)
