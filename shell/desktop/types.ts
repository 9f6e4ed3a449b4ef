export interface Point {
  x: number
  y: number
}

/** One of the engine's windows, as the desktop knows it. */
export interface NativeWindow {
  /** Its number on the desktop. */
  readonly id: number
  /** Whether the system puts its frame around it. */
  setFrame(flag: boolean): void
  /** In pixels of the screen. */
  moveTo(point: Point): void
  /** The keyboard never goes to it. */
  refuseFocus(): void
  /** Whether the task bar and the window switcher show it. */
  setListed(flag: boolean): void
  setOnTop(flag: boolean): void
  /** Before all others, also when it was minimised. The keyboard stays where it is. */
  moveTop(): Promise<void>
  /** Keeps it before another window, for which it asks something. */
  belongTo(owner: NativeWindow): void
  /** The same for the window that another program is about to open for this one. */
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
