import type { Session } from '../engine/connection'
import type { Window } from '../page/window'
import { toEngineAddress } from '../requests/address'

/** Pages may use the clipboard only where the user lets them, and while they have the focus. */
export function createClipboard(engine: Session, windows: () => Window[]) {
  async function use<T>(expression: string): Promise<T> {
    const page = windows().find((window) => window.showsPage())?.page
    if (!page) throw new Error('The clipboard needs a window that shows a page.')
    // Only this origin: the pages of others ask the user.
    await engine.send('Browser.grantPermissions', {
      origin: new URL(toEngineAddress(page.url())).origin,
      permissions: ['clipboardReadWrite', 'clipboardSanitizedWrite'],
    })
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
