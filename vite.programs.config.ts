import { fileURLToPath } from 'node:url'
import { defineConfig } from 'vite'
import { pageScripts } from './scripts/pageScripts.ts'

const root = fileURLToPath(new URL('.', import.meta.url))

/** The programs that run in Node.js: a start then reads a few files and compiles no TypeScript. */
export default defineConfig({
  root,
  publicDir: false,
  resolve: { alias: { '@': root.replace(/\/$/, '') } },
  plugins: [pageScripts],
  build: {
    ssr: true,
    outDir: `${root}.cache/programs`,
    target: 'node20',
    rolldownOptions: {
      input: {
        main: `${root}app/main.ts`,
        cli: `${root}app/runtime/cli.ts`,
        backend: `${root}backend/main.ts`,
        codeTable: `${root}app/plugins/fin/code_table/thread.ts`,
        shell: `${root}shell/index.ts`,
        parser: `${root}app/plugins/fin/parser.ts`,
      },
      output: { entryFileNames: '[name].js', chunkFileNames: '[name]-[hash].js' },
      // A slow computer would be told that the page scripts take a part of the time.
      checks: { bundlerTimings: false },
    },
  },
})
