import { resolveRelativeUrl } from '@/app_shell/embedded/pages'

/** The whole address of what a page asks for: it names others by addresses relative to its own. */
export function addressFrom(shownUrl: string | undefined, url: string) {
  const base = shownUrl?.replace(/\/$/, '')
  return !url || !base || /^https?:/i.test(url) ? url : resolveRelativeUrl(base, url)
}
