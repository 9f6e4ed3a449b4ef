import { bind } from '../../runtime/bus'
import { setup } from './accountService'

// The server list is fetched while the first window is still being drawn.
void setup()
bind('networkChanged', () => void setup())
