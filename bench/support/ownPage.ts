import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { basename, dirname, join, resolve } from 'node:path'
import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { launch, type Page } from 'puppeteer-core'
import { build, preview } from 'vite'
import { findEngine } from '@/shell/engine/find'

const project = resolve(fileURLToPath(new URL('../..', import.meta.url)))

/** Builds a page of a measurement's own, and lets the work open it in a plain browser, without the terminal. */
export async function withOwnPage(html: URL, work: (open: () => Promise<Page>) => Promise<void>) {
  const input = fileURLToPath(html)
  const outDir = mkdtempSync(join(tmpdir(), 'bench-'))
  const config = {
    root: dirname(input),
    configFile: false as const,
    logLevel: 'error' as const,
    resolve: { alias: { '@': project } },
    plugins: [vue()],
    build: { outDir, emptyOutDir: true, rolldownOptions: { input } },
  }
  await build(config)
  const server = await preview({ ...config, preview: { port: 0 } })
  const browser = await launch({
    executablePath: findEngine(),
    args: process.getuid?.() === 0 ? ['--no-sandbox'] : [],
  })
  try {
    await work(async () => {
      const page = await browser.newPage()
      page.on('pageerror', (error) => console.error(error))
      await page.goto(server.resolvedUrls!.local[0] + basename(input))
      return page
    })
  } finally {
    await browser.close()
    await server.close()
    rmSync(outDir, { recursive: true, force: true })
  }
}
