// npm start: makes ready what is missing, then becomes the terminal's main process.
import { buildPages, installEngine, installPackages, loadTypeScript, root } from './ready.mjs'

try {
  installPackages()
  await loadTypeScript()
  await installEngine()
  buildPages()
} catch (error) {
  console.error(error.message)
  process.exit(1)
}

process.argv[1] = `${root}app/main.ts`
await import('../app/main.ts')
