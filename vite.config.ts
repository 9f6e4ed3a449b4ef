import { readdirSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { build, defineConfig, type Plugin } from 'vite'
import { appletScripts } from './scripts/appletScripts.ts'
import { startChunks } from './scripts/startChunks.ts'
import { webScripts } from './scripts/webScripts.ts'

const root = fileURLToPath(new URL('.', import.meta.url))
const pages = readdirSync(`${root}pages`).filter((name) => name.endsWith('.html'))
const input = pages.map((name) => `${root}pages/${name}`)
const [firstPage, worker] = [`${root}pages/index.html`, `${root}pages/worker/k.ts`]
const otherEntries = [...input.filter((page) => page !== firstPage), worker]
const alias = { '@': root.replace(/\/$/, '') }
const target = 'chrome120'
/** The pages of a variant are built into an application folder of their own. */
const outDir = `${process.env.DEVUZUD_APP_FOLDER ?? `${root}app`}/dist`

/** The scripts that run in every page before the page's own code: one text each, without imports. */
const bootstrapScripts: Plugin = {
  name: 'bootstrap-scripts',
  apply: 'build',
  async closeBundle() {
    for (const name of ['window', 'guest'])
      await build({
        configFile: false,
        logLevel: 'warn',
        publicDir: false,
        resolve: { alias },
        build: {
          outDir: `${outDir}/bootstrap`,
          emptyOutDir: false,
          target,
          lib: {
            entry: `${root}app/bootstrap/${name}.ts`,
            formats: ['iife'],
            name: `zuf_${name}`,
            fileName: () => `${name}.js`,
          },
        },
      })
  },
}

/** A worker that no page names would be left out of the build. */
const unnamedWorkers: Plugin = {
  name: 'unnamed-workers',
  apply: 'build',
  buildStart() {
    this.emitFile({ type: 'chunk', id: worker, fileName: 'worker/k.js' })
  },
}

export default defineConfig({
  root: `${root}pages`,
  base: '/',
  publicDir: `${root}pages/public`,
  resolve: { alias },
  plugins: [
    vue({ template: { compilerOptions: { isCustomElement: (tag) => tag.startsWith('zuf-') } } }),
    unnamedWorkers,
    process.env.VITE_BUILD_TARGET === 'web' ? webScripts() : [appletScripts(), bootstrapScripts],
  ],
  worker: { rolldownOptions: { output: { entryFileNames: 'worker/[name].js' } } },
  build: {
    outDir,
    emptyOutDir: true,
    target,
    modulePreload: { polyfill: false },
    // One warning less: the terminal loads its code from disk.
    chunkSizeWarningLimit: 4000,
    rolldownOptions: {
      input,
      output: {
        codeSplitting: {
          groups: [
            {
              debugName: 'start',
              name: startChunks(firstPage, otherEntries),
              includeDependenciesRecursively: false,
            },
          ],
        },
      },
    },
  },
})
