// Texts that run inside pages. They are kept as texts because a compiled function would bring helpers
// of the compiler along that no page has.

/** The name under which a window's page tells the shell what happens to the window. */
export const REPORT = '__shellReport'

/**
 * The browser engine has a menu and keys of its own for tabs, history, downloads and the like, which a
 * terminal must not answer. Editing, reloading, zooming, the developer tools, closing and full screen stay.
 */
const quietEngine = `
addEventListener('contextmenu', (event) => event.preventDefault())
addEventListener('keydown', (event) => {
  const { key, ctrlKey, metaKey, altKey } = event
  const unwanted =
    ctrlKey || metaKey ? /^[bdefghjklnopstu]$/i : altKey ? /^(Arrow(Left|Right)|Home|[def])$/i : /^F([1-9]|10)$/
  if (unwanted.test(key)) event.preventDefault()
})`

const reportWindow = `
{
  const report = (event) => globalThis.${REPORT}?.(event.type)
  for (const type of ['focus', 'blur', 'resize']) addEventListener(type, report)
  document.addEventListener('visibilitychange', report)
  // Every close is put to the shell, which may refuse it.
  addEventListener('beforeunload', (event) => event.preventDefault())
}`

export const windowSource = (script: string) =>
  `if (window === top) {${quietEngine}${reportWindow}\n${script}\n}`

/** Frames inside a guest are no guests. */
export const guestSource = (script: string) => `if (parent === top) {${quietEngine}\n${script}\n}`
