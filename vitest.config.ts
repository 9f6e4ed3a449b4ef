import { availableParallelism } from 'node:os'
import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vitest/config'
import { pageScripts } from './scripts/pageScripts.ts'

const root = fileURLToPath(new URL('.', import.meta.url)).replace(/\/$/, '')
const isCustomElement = (tag: string) => tag.startsWith('zuf-')
/** The time of every market that a test does not place itself: no hour at which tests run changes it. */
const env = { DEVUZUD_BACKEND_DEFAULTS: '--date 20261225 --clock 10:30' }
/** Where the terminal's pages live, wherever tests run. */
const TZ = 'Asia/Shanghai'
/** A page's storage of newer Node.js, which is none without a file, would stand before that of the tests' pages. */
const execArgv = process.allowedNodeEnvironmentFlags.has('--experimental-webstorage')
  ? ['--no-experimental-webstorage']
  : []
/** How long an end-to-end test waits for anything: a healthy terminal on a slow and busy machine takes less. */
const PATIENCE = 60_000
const shared = {
  resolve: { alias: { '@': root } },
  plugins: [vue({ template: { compilerOptions: { isCustomElement } } }), pageScripts],
}

export default defineConfig({
  ...shared,
  test: {
    reporters: ['default', './test/support/secondTries.ts'],
    projects: [
      {
        ...shared,
        test: {
          name: 'unit',
          env: { ...env, TZ },
          execArgv,
          // A busy machine may take seconds to load a test's modules.
          testTimeout: 60_000,
          hookTimeout: 60_000,
          expect: { poll: { timeout: 15_000 } },
          setupFiles: ['test/support/patience.ts', 'test/support/unitSetup.ts'],
          include: ['**/*.test.ts'],
          exclude: ['node_modules/**', 'app/dist/**', 'bench/**', 'test/**'],
        },
      },
      {
        ...shared,
        test: {
          name: 'end-to-end',
          env: { ...env, PATIENCE: String(PATIENCE) },
          include: ['test/**/*.test.ts'],
          globalSetup: 'scripts/ready.mjs',
          setupFiles: ['test/support/patience.ts', 'test/support/oneQuestion.ts'],
          testTimeout: 240_000,
          hookTimeout: 240_000,
          expect: { poll: { timeout: PATIENCE } },
          // Each of them keeps most of a core busy.
          maxWorkers: Math.min(4, availableParallelism() + 1),
          // Each file has a browser, a terminal and a market of its own: a busy machine may miss a moment.
          retry: 1,
        },
      },
    ],
  },
})
