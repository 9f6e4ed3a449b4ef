import { PROPERTY_CHANGES, type OpenDisplay } from './display'

/**
 * The engine gives each window a picture of 16 pixels, anew with every page, and task bars show that enlarged.
 * Here all windows keep the application's own.
 */
export async function createIcons({ client, atom }: OpenDisplay) {
  const [property, type] = await Promise.all(['_NET_WM_ICON', 'CARDINAL'].map(atom))
  /** How many of the changes that each window will tell of are made here. */
  const own = new Map<number, number>()
  let icon: number[] | undefined

  function put(window: number) {
    if (!icon) return
    own.set(window, (own.get(window) ?? 0) + 1)
    client.ChangeProperty(0, window, property!, type!, 32, icon)
  }

  client.on('event', (event: { name: string; wid: number; atom: number }) => {
    if (event.name !== 'PropertyNotify' || event.atom !== property) return
    const left = own.get(event.wid)
    if (left) own.set(event.wid, left - 1)
    else put(event.wid)
  })

  return {
    follow(window: number) {
      client.ChangeWindowAttributes(window, { eventMask: PROPERTY_CHANGES })
      own.set(window, 0)
      put(window)
    },
    setIcon(next: number[]) {
      icon = next
      for (const window of own.keys()) put(window)
    },
  }
}
