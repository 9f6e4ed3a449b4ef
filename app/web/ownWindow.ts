import type { WindowHandle } from '@/contract/services/platform'
import { live } from '../runtime/bridge/members'
import { mainWindowId } from '../runtime/windows/state'
import { refuse } from './unavailable'

const closing: (() => unknown)[] = []

/** Only when the user leaves the terminal: a reload is no close, or it would sign them out. */
export const announceClose = () => Promise.allSettled(closing.map((handler) => handler()))

/** The browser's window is its user's: what would move or size it does nothing. */
const ignored = [
  'show',
  'hide',
  'close',
  'destroy',
  'focus',
  'moveTop',
  'center',
  'maximize',
  'unmaximize',
  'minimize',
  'restore',
  'setBounds',
  'setPosition',
  'setSize',
  'setMinimumSize',
  'setResizable',
  'setMaximizable',
  'setAlwaysOnTop',
  'setTrafficLightPosition',
] as const

const idle = Object.fromEntries(ignored.map((name) => [name, async () => undefined]))

export const ownWindow = live<WindowHandle>({
  ...(idle as Record<(typeof ignored)[number], () => Promise<undefined>>),
  id: mainWindowId,
  isVisible: async () => !document.hidden,
  isMaximized: async () => false,
  isMinimized: async () => false,
  getBounds: async () => ({ x: screenX, y: screenY, width: innerWidth, height: innerHeight }),
  getWorkArea: async () => ({
    x: 0,
    y: 0,
    width: screen.availWidth,
    height: screen.availHeight,
  }),
  setTitle: async (title) => void (document.title = title),
  capturePage: refuse('A picture of the window'),
  async on(event, handler) {
    if (event === 'close') closing.push(handler)
    else addEventListener(event, () => handler())
  },
})
