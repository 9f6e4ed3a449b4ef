/** Where the pages are served to a browser, it does the saving. */
export function download(href: string, name: string) {
  Object.assign(document.createElement('a'), { href, download: name }).click()
}

/** Saves into the folder of downloads, without a question. */
export function downloadContent(content: Blob, name: string) {
  const address = URL.createObjectURL(content)
  download(address, name)
  URL.revokeObjectURL(address)
}
