/*
 * Puts the runtime's own functions and services on the shared zuf object. Functions such as route
 * and navigate become direct members, while the services are attached under a name. It has to run
 * before routes are registered and plugins attached, since both go through zuf.
 */
import { fileURLToPath } from 'node:url'
import { applet } from './applet'
import { bind, trigger } from './bus'
import { attach, zuf } from './core'
import { fs } from './fs'
import { logger } from './logger'
import { net } from './net'
import { os } from './os'
import { platform } from './platform'
import { navigate, openStartWindows, route, routerMap } from './routes'
import { sa } from './sa'
import { session } from './session'
import { shortcuts } from './shortcuts'
import { storage } from './storage'
import { system } from './system'
import { updater } from './updater'
import { webview } from './webview'
import { getMainWindowID } from './windows/state'
import { worker } from './worker'

/**
 * The folder of this module itself, which getBasePath answers.
 */
const runtimeFolder = fileURLToPath(new URL('.', import.meta.url))

/** Offers what the runtime itself has, before any plugin looks for it. */
export function attachServices() {
  Object.assign(zuf, {
    routerMap,
    route,
    start: openStartWindows,
    bind,
    navigate,
    trigger,
    getMainWindowID,
  })
  attach('worker', worker)
  attach('fs', fs)
  attach('net', net)
  attach('storage', storage)
  attach('base', { getBasePath: async () => runtimeFolder })
  attach('applet', applet)
  // A plugin with the id 'platform' is merged over this one at start, so it must be attached by
  // then.
  attach('platform', platform)
  attach('webview', webview)
  attach('shortcuts', shortcuts)
  attach('session', session)
  attach('os', os)
  attach('logger', logger)
  attach('updater', updater)
  attach('system', system)
  attach('application', {
    setAppName: async (name) => void (process.title = name),
    // Only macOS has such a panel, and it belongs to the browser engine.
    setAboutPanelOptions: async () => undefined,
  })
  attach('sa', sa)
}
