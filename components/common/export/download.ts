/** Where the pages are served to a browser, it does the saving. */
export function download(href: string, name: string) {
  Object.assign(document.createElement('a'), { href, download: name }).click()
}
