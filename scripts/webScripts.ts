import { existsSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { build, normalizePath, type Plugin, type ResolvedConfig } from 'vite'

const app = normalizePath(fileURLToPath(new URL('../app', import.meta.url)))

/** A file of `app/web/forms/` takes the place of the one with the same path in `app/`. */
const browserForms: Plugin = {
  name: 'browser-forms',
  enforce: 'pre',
  async resolveId(source, importer) {
    if (source.startsWith('node:'))
      throw new Error(`${importer} needs ${source}: give it a form in app/web/forms/`)
    const found = await this.resolve(source, importer)
    if (!found?.id.startsWith(`${app}/`)) return found
    const form = `${app}/web/forms${found.id.slice(app.length)}`
    return existsSync(form) ? form : found
  },
}

/** An installation changes this file where the pages are served. */
const SETTINGS = `// What this installation decides otherwise than usual: members of its settings file.
window.zufSettings = {}
`

/** What a page that is served to a browser runs in place of a main process, before its own code. */
export function webScripts(): Plugin {
  let pages: ResolvedConfig
  return {
    name: 'web-scripts',
    apply: 'build',
    configResolved: (config) => void (pages = config),
    transformIndexHtml: {
      order: 'post',
      handler(html, { path }) {
        // On the desktop the page has no title, because each window has a name of its own, and none is narrower
        // than its page. A browser's may be: the page can be moved in it.
        const start = `<title>Devuzud</title>
    <style>html { overflow: auto hidden }</style>
    <script src="/settings.js"></script>
    <script type="module" src="/bootstrap/window.js"></script>`
        return path === '/index.html' ? html.replace('<head>', `$&\n    ${start}`) : html
      },
    },
    generateBundle() {
      this.emitFile({ type: 'asset', fileName: 'settings.js', source: SETTINGS })
    },
    async writeBundle() {
      await build({
        configFile: false,
        logLevel: 'warn',
        publicDir: false,
        base: '/bootstrap/',
        resolve: { alias: pages.resolve.alias },
        plugins: [browserForms],
        define: { 'process.platform': '"browser"' },
        worker: { format: 'es' },
        build: {
          outDir: `${pages.build.outDir}/bootstrap`,
          emptyOutDir: false,
          target: pages.build.target,
          chunkSizeWarningLimit: pages.build.chunkSizeWarningLimit,
          rolldownOptions: {
            input: [`${app}/web/window.ts`, `${app}/web/guest.ts`],
            output: { entryFileNames: '[name].js' },
            checks: { ineffectiveChunkOptimization: false },
            transform: { inject: { setImmediate: [`${app}/web/schedule.ts`, 'schedule'] } },
          },
        },
      })
    },
  }
}
