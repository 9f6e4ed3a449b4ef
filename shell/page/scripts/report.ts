import type { KeyboardWizardEvent } from '@/contract/topics'
import type { Press } from '../pull'

/** The name under which a page tells the shell what happens: as JSON, a name and what belongs to it. */
export const REPORT = '__shellReport'

/** Keys of the application's menu, and the wheel with Ctrl. */
export type Command =
  'minimize' | 'close' | 'zoomIn' | 'zoomOut' | 'resetZoom' | 'turnWheel' | 'fullScreen'

/** All that is told, from windows and from guests. */
export interface News {
  command: [name: Command, distance?: number]
  back: []
  reload: []
  focus: []
  blur: []
  resize: []
  visibilitychange: []
  keyboard: [isInFrame: boolean]
  press: [press: Press]
  release: []
  gesture: []
  key: [press: KeyboardWizardEvent['eventKeyboard']]
}

type Send = (text: string) => void

export const report = <Name extends keyof News>(name: Name, ...details: News[Name]) =>
  (globalThis as { [REPORT]?: Send })[REPORT]?.(JSON.stringify([name, ...details]))
