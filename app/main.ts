import { applicationFolder } from './programs'
import { start } from './runtime/start'

start(applicationFolder, 'config.prod', () => import('./config.prod')).catch((error: unknown) => {
  console.error(error)
  process.exit(1)
})
