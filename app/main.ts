/*
 * Starts the application, importing its configuration on demand; failures go to `failStart`.
 */
import { applicationFolder } from './programs'
import { failStart, start } from './runtime/start'

export { onLaunch } from './runtime/desktop'

start(applicationFolder, 'config.prod', () => import('./config.prod')).catch(failStart)
