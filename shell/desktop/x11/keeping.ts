import type { Client } from 'x11'

/** Asks for news of a window's properties. */
export const PROPERTY_CHANGES = 0x00400000

interface Kept {
  /** How many of the changes that the display will tell of are made here. */
  own: number
  write(): void
}

/**
 * The engine and window managers write properties of a window when they please, be it seconds after it has come. Those
 * that are kept stay as they were written here.
 */
export function createKeeping(client: Client) {
  const kept = new Map<string, Kept>()
  const keyOf = (window: number, property: number) => `${window} ${property}`

  client.on('event', ({ name, wid, atom }: { name: string; wid: number; atom: number }) => {
    if (name !== 'PropertyNotify') return
    const property = kept.get(keyOf(wid, atom))
    if (property?.own) property.own -= 1
    else property?.write()
  })

  return {
    keep(window: number, property: number, type: number, numbers: number[]) {
      client.ChangeWindowAttributes(window, { eventMask: PROPERTY_CHANGES })
      const key = keyOf(window, property)
      const value: Kept = {
        own: kept.get(key)?.own ?? 0,
        write() {
          value.own += 1
          client.ChangeProperty(0, window, property, type, 32, numbers)
        },
      }
      kept.set(key, value)
      value.write()
    },
    letGo: (window: number, property: number) => void kept.delete(keyOf(window, property)),
  }
}
