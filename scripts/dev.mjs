// npm run dev: the terminal on pages as they are in the sources. What is edited changes where it is open.
import { createServer } from 'node:http'
import { makeReady, root } from './ready.mjs'

await makeReady()
const vite = await import('vite')

const server = createServer((request, response) => pages.middlewares(request, response))
await new Promise((resolve) => server.listen(0, '127.0.0.1', resolve))
const { port } = server.address()
const pages = await vite.createServer({
  configFile: `${root}vite.config.ts`,
  cacheDir: `${root}.cache/vite`,
  appType: 'mpa',
  server: {
    middlewareMode: true,
    // While its user signs in, the main window is made ready, with all that it imports.
    warmup: { clientFiles: [`${root}windows/main/Main.vue`] },
    hmr: { server, protocol: 'ws', host: '127.0.0.1', clientPort: port },
  },
})
process.env.DEVUZUD_PAGES = `http://127.0.0.1:${port}`

// This start has programs of its own: those of "npm start" know of no server for their pages.
await vite.build({
  configFile: `${root}vite.programs.config.ts`,
  logLevel: 'warn',
  resolve: { alias: { './requests/own': `${root}scripts/servedAnswers.ts` } },
  build: { outDir: `${root}.cache/development` },
})
await import('../.cache/development/main.js')
