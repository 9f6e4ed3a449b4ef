import { readdirSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { build, mergeConfig, type Plugin, type UserConfig } from 'vite'
import { appletScripts } from './scripts/appletScripts.ts'
import { pageTarget } from './scripts/pageScripts.ts'
import { webScripts } from './scripts/webScripts.ts'

const root = fileURLToPath(new URL('.', import.meta.url))
const pages = readdirSync(`${root}pages`).filter((name) => name.endsWith('.html'))
const firstPage = 'index.html'
const isWeb = process.env.VITE_BUILD_TARGET === 'web'
const alias = { '@': root.replace(/\/$/, '') }
/** The pages of a variant are built into an application folder of their own. */
const outDir = `${process.env.DEVUZUD_APP_FOLDER ?? `${root}app`}/dist`

/** A worker that no page names would be left out of the build. */
const unnamedWorkers: Plugin = {
  name: 'unnamed-workers',
  apply: 'build',
  buildStart() {
    this.emitFile({ type: 'chunk', id: `${root}pages/worker/k.ts`, fileName: 'worker/k.js' })
  },
}

/** A build of some pages, which share their code with one another. */
const buildOf = (names: string[], plugins: Plugin[]) =>
  ({
    root: `${root}pages`,
    base: '/',
    resolve: { alias },
    plugins: [
      vue({ template: { compilerOptions: { isCustomElement: (tag) => tag.startsWith('zuf-') } } }),
      ...plugins,
    ],
    worker: { rolldownOptions: { output: { entryFileNames: 'worker/[name].js' } } },
    build: {
      outDir,
      target: pageTarget,
      modulePreload: { polyfill: false },
      // One warning less: the terminal loads its code from disk.
      chunkSizeWarningLimit: 4000,
      rolldownOptions: {
        input: names.map((name) => `${root}pages/${name}`),
        // A slow computer would be told how long each plugin takes.
        checks: { bundlerTimings: false },
      },
    },
  }) satisfies UserConfig

/**
 * The other pages are built apart from the first one. Sharing code with them would cut what the first window needs
 * into dozens of files, one for each mix of pages, and every file is a trip to the main process.
 */
function otherPages(): Plugin {
  let mode: string
  return {
    name: 'other-pages',
    apply: 'build',
    configResolved: (config) => void (mode = config.mode),
    async writeBundle() {
      const names = pages.filter((name) => name !== firstPage)
      const config = buildOf(names, isWeb ? [unnamedWorkers] : [unnamedWorkers, appletScripts()])
      await build(
        mergeConfig(config, {
          configFile: false,
          logLevel: 'warn',
          mode,
          publicDir: false,
          build: { emptyOutDir: false },
        }),
      )
    },
  }
}

export default mergeConfig(
  buildOf([firstPage], isWeb ? [webScripts(), otherPages()] : [otherPages()]),
  {
    publicDir: `${root}pages/public`,
    build: { emptyOutDir: true },
  },
)
