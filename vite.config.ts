import { readdirSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vite'

const root = fileURLToPath(new URL('.', import.meta.url))
const pages = readdirSync(`${root}pages`).filter((name) => name.endsWith('.html'))

export default defineConfig({
  root: `${root}pages`,
  base: '/',
  publicDir: `${root}pages/public`,
  resolve: { alias: { '@': root.replace(/\/$/, '') } },
  plugins: [vue()],
  build: {
    outDir: `${root}app/dist`,
    emptyOutDir: true,
    target: 'chrome120',
    // One warning less: the terminal loads its code from disk.
    chunkSizeWarningLimit: 4000,
    rolldownOptions: { input: pages.map((name) => `${root}pages/${name}`) },
  },
})
