/** A page that comes unencrypted has no clipboard. It may say what the browser's own copying takes, while its user acts. */
function answerCopy(type: string, text: string) {
  const answer = (event: ClipboardEvent) => {
    event.preventDefault()
    event.stopImmediatePropagation()
    event.clipboardData!.setData(type, text)
  }
  addEventListener('copy', answer, true)
  const isCopied = document.execCommand('copy')
  removeEventListener('copy', answer, true)
  if (!isCopied) throw new Error('The browser lets nothing be copied')
}

export async function copyText(text: string) {
  if (isSecureContext) await navigator.clipboard.writeText(text)
  else answerCopy('text/plain', text)
}

export async function copyPicture(png: string) {
  const address = `data:image/png;base64,${png}`
  if (!isSecureContext) return answerCopy('text/html', `<img src="${address}">`)
  const picture = fetch(address).then((answer) => answer.blob())
  await navigator.clipboard.write([new ClipboardItem({ 'image/png': picture })])
}
