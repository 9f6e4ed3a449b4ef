import type { WebviewElement } from './webview'

interface History {
  /** The history of this page alone. */
  entries: { key: string; url: string }[]
  /** None where the engine shows an error in a page's place. */
  current?: number
}

const READ_HISTORY = `({
  entries: navigation.entries().map(({ key, url }) => ({ key, url })),
  current: navigation.currentEntry?.index,
})`

/** Which earlier entry an entry shows, since the user went back to it. A full history drops its first ones. */
const earlierEntries = new WeakMap<WebviewElement, Map<string, string>>()

/**
 * Shows what a page has shown before, and answers its address. The frames of a window share one history: to go back
 * in it would move the pages of other tabs, too. So the earlier address takes the place of the current one.
 */
export async function stepBack(page: WebviewElement): Promise<string | undefined> {
  const replace = (url: string) =>
    page.executeJavaScript(`void location.replace(${JSON.stringify(url)})`)
  const { entries, current } = (await page.executeJavaScript(READ_HISTORY)) as History
  if (current === undefined) {
    if (page.lastShown) await replace(page.lastShown)
    return page.lastShown
  }
  const shown = earlierEntries.get(page) ?? new Map<string, string>()
  const shownBy = (index: number) => shown.get(entries[index]!.key) ?? entries[index]!.key
  const originalIndex = (index: number) => entries.findIndex(({ key }) => key === shownBy(index))

  const { url: inView } = entries[current]!
  let earlier = originalIndex(current) - 1
  // Behind a page that could not be had, the one before it stands twice.
  while (entries[earlier]?.url === inView) earlier = originalIndex(earlier) - 1
  if (earlier < 0) return undefined
  earlierEntries.set(page, shown.set(entries[current]!.key, shownBy(earlier)))
  const { url } = entries[earlier]!
  await replace(url)
  return url
}
