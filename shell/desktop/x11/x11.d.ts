// The package brings no types: these are the calls that are used here.
declare module 'x11' {
  import type { EventEmitter } from 'node:events'

  /** Answers true where it has dealt with the error. */
  export type Reply<T> = (error: Error | null | undefined, value: T) => boolean

  export interface UnmapNotify {
    name: 'UnmapNotify'
    /** The window that hears of it. */
    event: number
    wid: number
    fromConfigure: boolean
  }

  export interface Client extends EventEmitter {
    InternAtom(onlyIfKnown: boolean, name: string, reply: Reply<number>): void
    /**
     * `type` 0 accepts a property of whatever type, and `remove` 0 leaves it in place. `offset`
     * and `length` count units of 32 bits, not bytes: a length of 2 fetches at most 8 bytes.
     */
    GetProperty(
      remove: 0,
      window: number,
      name: number,
      type: 0,
      offset: number,
      length: number,
      reply: Reply<{ data: Buffer }>,
    ): void
    ChangeProperty(
      mode: 0,
      window: number,
      name: number,
      type: number,
      bits: 8 | 32,
      data: string | number[],
    ): void
    AllocID(): number
    /** `depth`, `kind` and `visual` are those of the parent where they are 0. */
    CreateWindow(
      window: number,
      parent: number,
      x: number,
      y: number,
      width: number,
      height: number,
      border: 0,
      depth: 0,
      kind: 0,
      visual: 0,
      values: { eventMask: number },
    ): void
    QueryTree(window: number, reply: Reply<{ children: number[] }>): void
    MoveResizeWindow(window: number, x: number, y: number, width: number, height: number): void
    MapWindow(window: number): void
    UnmapWindow(window: number): void
    /**
     * `x` and `y` are relative to the new parent. A mapped window is unmapped by the server first
     * and mapped again afterwards, so an UnmapNotify doesn't always mean that its program hid it.
     */
    ReparentWindow(window: number, parent: number, x: number, y: number): void
    ChangeWindowAttributes(window: number, values: { eventMask: number }): void
    SendEvent(to: number, propagate: 0, eventMask: number, event: UnmapNotify): void
    SendClientMessage(to: number, window: number, type: number, bits: 32, data: number[]): void
    QueryPointer(
      window: number,
      reply: Reply<{ rootX: number; rootY: number; keyMask: number }>,
    ): void
    /**
     * The answer has one list for each keycode, beginning with `first`: with `first` 8, the
     * keysyms of keycode 38 are at index 30.
     */
    GetKeyboardMapping(first: number, count: number, reply: Reply<number[][]>): void
    /**
     * The grab matches these modifiers exactly. Caps Lock and Num Lock count among them, so a key
     * that should work with them on needs a further grab for each combination.
     */
    GrabKey(
      window: number,
      ownerEvents: 0,
      modifiers: number,
      keycode: number,
      pointerMode: 1,
      keyboardMode: 1,
      reply: Reply<void>,
    ): void
    UngrabKey(window: number, keycode: number, modifiers: number): void
    terminate(): void
  }

  export interface Display {
    client: Client
    screen: { root: number }[]
    min_keycode: number
    max_keycode: number
    resource_mask: number
  }

  const x11: { createClient(ready: Reply<Display>): Client }
  export default x11
}
