import { applicationFolder } from './programs'
import { failStart, start } from './runtime/start'

start(applicationFolder, 'config.prod', () => import('./config.prod')).catch(failStart)
