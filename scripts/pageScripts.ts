import { fileURLToPath } from 'node:url'
import { build, type Plugin, type Rolldown } from 'vite'

const root = fileURLToPath(new URL('..', import.meta.url))
const MARK = '?script'

/** The oldest engine that all pages and their scripts are built for. */
export const pageTarget = 'chrome120'

/** A file with all that it imports, as one text that runs where nothing can be imported. */
export async function scriptText(entry: string) {
  const [built] = (await build({
    configFile: false,
    logLevel: 'warn',
    publicDir: false,
    resolve: { alias: { '@': root.replace(/\/$/, '') } },
    build: {
      write: false,
      target: pageTarget,
      lib: { entry, formats: ['iife'], name: 'script' },
    },
  })) as Rolldown.RolldownOutput[]
  return built!.output[0].code
}

/** `import text from './file?script'` gives the text of a script that runs in pages before their own. */
export const pageScripts: Plugin = {
  name: 'page-scripts',
  async load(id) {
    if (!id.endsWith(MARK)) return
    return `export default ${JSON.stringify(await scriptText(id.slice(0, -MARK.length)))}`
  },
}
