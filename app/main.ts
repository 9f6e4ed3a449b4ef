import { fileURLToPath } from 'node:url'
import { start } from './runtime/start'

start(fileURLToPath(new URL('.', import.meta.url)), 'config.prod').catch((error: unknown) => {
  console.error(error)
  process.exit(1)
})
