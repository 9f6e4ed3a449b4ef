/*
 * Builds the one object that describes the application: the windows it can open, with their
 * addresses and options, and the plugin modules it offers, each under an id. All of it is
 * evaluated while the module loads, including the `settings()` call for the test page, so a
 * failing import or setting rejects the import that main.ts makes. `./plugins/user/start` is
 * imported for what it does on loading and adds no entry to the plugin list.
 */
import type { WindowOptions } from '@/contract/window'
import { client } from './plugins/client'
import { excel } from './plugins/excel'
import { favorite } from './plugins/favorite'
import { pluginFin } from './plugins/fin'
import { im } from './plugins/im'
import { individual } from './plugins/individual'
import { pinyin } from './plugins/pinyin'
import { platform } from './plugins/platform'
import { quote } from './plugins/quote'
import { tool } from './plugins/tool'
import { upload } from './plugins/upload'
import { user } from './plugins/user'
import './plugins/user/start'
import type { ApplicationConfig } from './runtime/configuration'
import { settings } from './settings'

/** Made hidden at the start; their pages show them when there is something to see. */
const auxiliary: WindowOptions = {
  titleBarStyle: 'hidden',
  frame: false,
  movable: true,
  maximizable: false,
  resizable: true,
  show: false,
  mutipleTab: false,
  showByClient: true,
}

/**
 * Three routes spread `auxiliary` before their own options, and the order matters: a key written
 * after the spread wins, one written before it would be overwritten. `messageNotifyWindow`
 * inherits `resizable: true`, yet its minimum and maximum are both 360 by 240, so its size is
 * fixed all the same. `main` starts at its minimum of 1366 by 728 and can only grow. `login` alone
 * is marked `home`, and `test` alone leaves out `show`.
 */
const config: ApplicationConfig = {
  name: 'Devuzud',
  icon: '',
  version: '0.0.1',
  description: '',
  runtime: { version: '1.0.0' },
  routes: [
    {
      id: 'login',
      home: true,
      path: 'zuf://dist/index/#/',
      options: {
        width: 800,
        height: 480,
        titleBarStyle: 'hidden',
        frame: false,
        transparent: true,
        title: 'Devuzud-登录',
        resizable: false,
        maximizable: false,
        show: false,
        showByClient: true,
        icon: 'static/icon.png',
      },
    },
    {
      id: 'main',
      path: 'zuf://dist/index#/main',
      options: {
        width: 1366,
        height: 728,
        minWidth: 1366,
        minHeight: 728,
        frame: true,
        maximize: true,
        title: 'Devuzud',
        resizable: true,
        show: false,
      },
    },
    {
      id: 'mainTwo',
      path: 'zuf://dist/index#/mainTwo',
      options: {
        width: 1366,
        height: 728,
        frame: false,
        title: 'DevuzudTwo',
        resizable: true,
        show: false,
      },
    },
    {
      id: 'setting',
      path: 'zuf://dist/index#/setting',
      options: {
        width: 720,
        height: 510,
        frame: false,
        title: '系统设置',
        resizable: false,
        show: false,
      },
    },
    {
      id: 'test',
      path: settings().testPageAddress,
      options: {
        width: 720,
        height: 510,
        frame: true,
        title: '测试',
        resizable: true,
        maximize: true,
      },
    },
    {
      id: 'newWindow',
      path: 'zuf://dist/newWindow#/newWindow',
      options: { ...auxiliary, width: 1186, height: 675, fullscreen: false },
    },
    {
      id: 'imWindow',
      path: 'zuf://dist/imWindow#/imWindow',
      options: { ...auxiliary, width: 1060, height: 676, title: '即时通讯' },
    },
    {
      id: 'messageNotifyWindow',
      path: 'zuf://dist/messageNotifyWindow#/messageNotifyWindow',
      options: {
        ...auxiliary,
        width: 360,
        height: 240,
        minWidth: 360,
        minHeight: 240,
        maxWidth: 360,
        maxHeight: 240,
        minimizable: false,
        alwaysOnTop: true,
        focusable: false,
        title: '消息通知',
      },
    },
  ],
  plugins: [
    { id: 'user', module: user },
    { id: 'upload', module: upload },
    { id: 'pluginFin', module: pluginFin },
    { id: 'excel', module: excel },
    { id: 'pinyin', module: pinyin },
    { id: 'tool', module: tool },
    { id: 'individual', module: individual },
    { id: 'quote', module: quote },
    { id: 'favorite', module: favorite },
    { id: 'im', module: im },
    { id: 'client', module: client },
    { id: 'platform', module: platform },
  ],
}

/**
 * Importers get this object as `default` of the module. Modules are evaluated once, so all of them
 * share it, and a change made by one is seen by the others.
 */
export default config
