import type { Session } from '../engine/connection'
import type { Page } from '../page/page'

/** Pages may use the clipboard only when the user lets them, and while they have the focus. */
export function createClipboard(engine: Session, somePage: () => Page | undefined) {
  let allowed: Promise<unknown> | undefined

  async function use<T>(expression: string): Promise<T> {
    allowed ??= engine.send('Browser.grantPermissions', {
      permissions: ['clipboardReadWrite', 'clipboardSanitizedWrite'],
    })
    await allowed
    const page = somePage()
    if (!page) throw new Error('The clipboard needs an open window.')
    const pretendFocus = (enabled: boolean) =>
      page.session.send('Emulation.setFocusEmulationEnabled', { enabled })
    await pretendFocus(true)
    try {
      return await page.evaluate<T>(expression, { userGesture: true })
    } finally {
      await pretendFocus(false)
    }
  }

  return {
    writeText: (text: string) =>
      use<void>(`navigator.clipboard.writeText(${JSON.stringify(text)})`),
    readText: () => use<string>('navigator.clipboard.readText()'),
    writeImage: (png: Uint8Array) =>
      use<void>(`fetch('data:image/png;base64,${Buffer.from(png).toString('base64')}')
        .then((answer) => answer.blob())
        .then((blob) => navigator.clipboard.write([new ClipboardItem({ 'image/png': blob })]))`),
  }
}
