import { setTimeout as wait } from 'node:timers/promises'
import x11, { type Display, type Reply } from 'x11'
import { createKeeping, PROPERTY_CHANGES } from './keeping'

const LONGEST_PROPERTY = 4096

/** A busy computer takes seconds to show a window; one that was given up kept the system's frame, or was never hidden. */
export const PATIENCE = 15_000

/** Asks until the answer is no longer "no"; nothing when it was in vain. */
export async function until<T>(ask: () => Promise<T>, patience = PATIENCE) {
  for (const end = Date.now() + patience; Date.now() < end; await wait(10)) {
    const answer = await ask()
    if (answer) return answer
  }
}

/** A request with its answer as a promise. */
export const ask = <T>(request: (reply: Reply<T>) => void) =>
  new Promise<T>((resolve, reject) =>
    request((error, value) => {
      if (error) reject(error)
      else resolve(value)
      return true
    }),
  )

export type OpenDisplay = Awaited<ReturnType<typeof openDisplay>>

export async function openDisplay() {
  // A window may go while it is spoken of.
  const display = await ask<Display>((ready) =>
    x11.createClient(ready).on('error', () => undefined),
  )
  const { client } = display
  const atom = (name: string) => ask<number>((reply) => client.InternAtom(false, name, reply))

  /** The numbers of a property; none when it is not set, or when the window has gone. */
  async function readNumbers(window: number, name: string) {
    const property = await atom(name)
    const { data } = await ask<{ data: Buffer }>((reply) =>
      client.GetProperty(0, window, property, 0, 0, LONGEST_PROPERTY, reply),
    ).catch(() => ({ data: Buffer.alloc(0) }))
    return Array.from({ length: data.length >> 2 }, (_, index) => data.readUInt32LE(index * 4))
  }

  const { root } = display.screen[0]!
  const clock = client.AllocID()
  client.CreateWindow(clock, root, 0, 0, 1, 1, 0, 0, 0, 0, { eventMask: PROPERTY_CHANGES })

  /** The display's own time: it comes with the news of any change. */
  async function now() {
    const name = await atom('_NET_WM_USER_TIME')
    return new Promise<number>((resolve) => {
      const hear = ({ wid, time }: { wid: number; time: number }) => {
        if (wid !== clock) return
        client.off('event', hear)
        resolve(time)
      }
      client.on('event', hear)
      client.ChangeProperty(0, clock, name, name, 32, [])
    })
  }

  return {
    client,
    root,
    now,
    keycodes: { first: display.min_keycode, count: display.max_keycode - display.min_keycode + 1 },
    atom,
    readNumbers,
    ...createKeeping(client),
    /** None when the window has gone. */
    childrenOf: (window: number) =>
      ask<{ children: number[] }>((reply) => client.QueryTree(window, reply)).then(
        ({ children }) => children,
        () => [],
      ),
    /** A number for the program that has made a window. */
    ownerOf: (window: number) => (window & ~display.resource_mask) >>> 0,
  }
}
