import x11, { type Display, type Reply } from 'x11'

const LONGEST_PROPERTY = 4096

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

  return {
    client,
    root: display.screen[0]!.root,
    keycodes: { first: display.min_keycode, count: display.max_keycode - display.min_keycode + 1 },
    atom,
    readNumbers,
    /** A number for the program that has made a window. */
    ownerOf: (window: number) => (window & ~display.resource_mask) >>> 0,
  }
}
