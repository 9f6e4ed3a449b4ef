import { createDecipheriv } from 'node:crypto'
import { isProtected, reveal } from '../../runtime/secrets'
import { settings } from '../../settings'

const utf8 = new TextDecoder('utf-8', { fatal: true })

/** Earlier versions kept remembered passwords under the key of the account calls. */
function decryptEarlierForm(text: string): string | undefined {
  const bytes = Buffer.from(text, 'base64')
  if (!bytes.length || bytes.length % 16 || bytes.toString('base64') !== text) return undefined
  try {
    const cipher = createDecipheriv('aes-128-cbc', settings().bodyKey, settings().bodyVector)
    // Under another key the padding fits now and then; the bytes are then no text.
    return utf8.decode(Buffer.concat([cipher.update(bytes), cipher.final()]))
  } catch {
    return undefined
  }
}

/** Reads a stored password, whichever version of the terminal wrote it; "" when it cannot be read. */
export const revealPassword = (text: string) =>
  isProtected(text) ? reveal(text) : (decryptEarlierForm(text) ?? '')
