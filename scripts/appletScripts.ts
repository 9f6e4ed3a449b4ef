import { cpSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { build, type Plugin } from 'vite'

const root = fileURLToPath(new URL('..', import.meta.url))
const template = `${root}app/runtime/applet/template`

/** What mini-programs need beside the pages. No page names it, so it must stand under names that are known. */
export const appletScripts = (): Plugin => ({
  name: 'applet-scripts',
  apply: 'build',
  buildStart() {
    for (const name of ['simulator', 'desklet'])
      this.emitFile({
        type: 'chunk',
        id: `${root}components/applet/${name}.ts`,
        fileName: `applet/${name}.js`,
        preserveSignature: 'strict',
      })
  },
  /** The two layers of the kit run where nothing can be imported: one text each. */
  async writeBundle({ dir }) {
    cpSync(template, `${dir}/template`, {
      recursive: true,
      filter: (path) => !path.endsWith('.ts'),
    })
    for (const name of ['miniapp.thread', 'miniapp.webview'])
      await build({
        configFile: false,
        logLevel: 'warn',
        publicDir: false,
        build: {
          outDir: `${dir}/template/core`,
          emptyOutDir: false,
          lib: {
            entry: `${template}/core/${name}.ts`,
            formats: ['iife'],
            name: 'miniapp',
            fileName: () => `${name}.js`,
          },
        },
      })
  },
})
