import { cpSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import type { Plugin } from 'vite'
import { scriptText } from './pageScripts.ts'

const root = fileURLToPath(new URL('..', import.meta.url))
const template = `${root}app/runtime/applet/template`

/** What mini-programs need beside the pages. No page names it, so it must stand under names that are known. */
export const appletScripts = (): Plugin => ({
  name: 'applet-scripts',
  apply: 'build',
  async buildStart() {
    for (const name of ['simulator', 'desklet'])
      this.emitFile({
        type: 'chunk',
        id: `${root}components/applet/${name}.ts`,
        fileName: `applet/${name}.js`,
        preserveSignature: 'strict',
      })
    // The two layers of the kit.
    for (const name of ['miniapp.thread', 'miniapp.webview'])
      this.emitFile({
        type: 'asset',
        fileName: `template/core/${name}.js`,
        source: await scriptText(`${template}/core/${name}.ts`),
      })
  },
  writeBundle({ dir }) {
    cpSync(template, `${dir}/template`, {
      recursive: true,
      filter: (path) => !path.endsWith('.ts'),
    })
  },
})
