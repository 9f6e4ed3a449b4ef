import type { Bounds } from '@/contract/window'

export interface Point {
  x: number
  y: number
}

/** One of the engine's windows, as the desktop knows it. */
export interface NativeWindow {
  /** The window's number on the desktop. */
  readonly id: number
  /** Whether the system puts its frame around the window. */
  setFrame(flag: boolean): void
  /** Keeps the keyboard from the window for good. */
  refuseFocus(): void
  /** Takes the window from the screen, the task bar and the window switcher. Its page draws nothing, and lives on. */
  hide(): void
  /** Brings a hidden window back, to a place in pixels of the screen. */
  show(place: Bounds, isMaximised: boolean): Promise<void>
  setOnTop(flag: boolean): void
  /** Brings the window before all others, also when it was minimised. The keyboard stays where it is. */
  moveTop(): Promise<void>
  /** Brings the window before all others, with the keyboard. */
  focus(): void
  /** Keeps the window before another one, for which it asks something. */
  belongTo(owner: NativeWindow): void
  /** Keeps the window that another program is about to open for this one before it. */
  ownThatOf(pid: number): Promise<void>
}

/** What only the desktop can do for a window. Where nothing fills this, the terminal does without. */
export interface WindowManager {
  /** The engine is about to open a window. One that starts hidden is never seen before it is shown. */
  expect(isHidden: boolean): void
  /** Takes charge of the window that the engine has just opened; nothing when it does not come up. */
  adopt(): Promise<NativeWindow | undefined>
  /** What the task bar shows for all windows: width, height and a number for each pixel. */
  setIcon(icon: number[]): void
  /** Where the pointer is, in pixels of the screen, while its main button is held. */
  heldPointer(): Promise<Point | undefined>
  /** Hears a key such as "Ctrl+Shift+F5" whichever program has the focus; false when it is not to be had. */
  grabKey(accelerator: string, handler: () => void): Promise<boolean>
  releaseKey(accelerator: string): void
  close(): void
}
