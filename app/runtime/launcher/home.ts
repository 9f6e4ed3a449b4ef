import { readFileSync } from 'node:fs'
import { homedir } from 'node:os'
import { join, resolve } from 'node:path'

/** Holds the installed runtimes and the logs: ".zuf", unless the configuration in there names another folder. */
export function homeFolder() {
  const usual = join(homedir(), '.zuf')
  try {
    const { runtime } = JSON.parse(readFileSync(join(usual, 'config.json'), 'utf8'))
    return resolve(usual, runtime)
  } catch {
    return usual
  }
}

export const installedRuntime = (version: string) =>
  join(homeFolder(), 'runtime', version, process.platform === 'win32' ? 'zuf.exe' : 'zuf')
