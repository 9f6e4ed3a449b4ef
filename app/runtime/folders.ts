import { readFileSync } from 'node:fs'
import { homedir } from 'node:os'
import { isAbsolute, join } from 'node:path'

const home = homedir()

const systemFolders: Partial<Record<NodeJS.Platform, { data: string; logs?: string }>> = {
  win32: { data: process.env.APPDATA ?? join(home, 'AppData/Roaming') },
  darwin: { data: join(home, 'Library/Application Support'), logs: join(home, 'Library/Logs') },
}
const system = systemFolders[process.platform] ?? {
  data: process.env.XDG_CONFIG_HOME ?? join(home, '.config'),
}

/** Every other application on the runtime has folders of its own, whatever it calls itself. */
const { DEVUZUD_APPLICATION: application } = process.env
const NAME = application ? join('zuf-applications', application) : 'Devuzud'

/** Settings, stores and the profile of the browser engine. */
export const userDataFolder = process.env.DEVUZUD_USER_DATA ?? join(system.data, NAME)

/** Where the system wants logs apart from other data. */
export const systemLogsFolder =
  system.logs && !process.env.DEVUZUD_USER_DATA ? join(system.logs, NAME) : undefined

/** Only builds that keep the code table in a database make this file. */
export const codeTableFile = join(userDataFolder, 'basic_data.db')

/** Linux names the folder in the user's language, such as "下载", and keeps the name in a file of shell variables. */
function namedDownloads() {
  try {
    const names = readFileSync(join(system.data, 'user-dirs.dirs'), 'utf8')
    const [, quoted = ''] = /^XDG_DOWNLOAD_DIR="(.*)"/m.exec(names) ?? []
    const path = quoted.replace(/^\$HOME/, () => home).replace(/\\(.)/g, '$1')
    return isAbsolute(path) ? path : undefined
  } catch {
    return undefined
  }
}

export const downloadsFolder =
  (process.platform === 'linux' && namedDownloads()) || join(home, 'Downloads')
