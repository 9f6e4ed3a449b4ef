import { readFileSync } from 'node:fs'
import { homedir } from 'node:os'
import { join, resolve } from 'node:path'
import { parseFile } from '../../jsonFile'

/** Holds the installed runtimes and the logs: ".zuf", unless the configuration in there names another folder. */
export function homeFolder() {
  const usual = join(homedir(), '.zuf')
  try {
    const { runtime } = parseFile(readFileSync(join(usual, 'config.json'))) as { runtime: string }
    return resolve(usual, runtime)
  } catch {
    return usual
  }
}

export const installedRuntime = (version: string) =>
  join(homeFolder(), 'runtime', version, process.platform === 'win32' ? 'zuf.exe' : 'zuf')
